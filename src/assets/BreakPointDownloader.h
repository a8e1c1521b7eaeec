#pragma once

#include <exception>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>
#include <system_error>

#include "engine/system/Http.h"

struct DownloadInfo;

// One attempt to fetch what is still missing of a file. Only one that is whole, by its MD5, comes to where it
// is to be saved; until then the bytes are kept beside it, for the next attempt. The download manager hears
// how it went. Destroying the downloader ends the attempt: nothing is written any more.
class BreakPointDownloader : public std::enable_shared_from_this<BreakPointDownloader> {
public:
    explicit BreakPointDownloader(std::shared_ptr<DownloadInfo> info) : info_(std::move(info)) {}
    ~BreakPointDownloader();

    void StartDownload();

private:
    class FileCheck;

    bool Receive(int status, std::string_view bytes);
    void End(const Http::Answer& answer);
    void Check();
    void OnChecked(const std::string& md5, std::exception_ptr error);
    void FailToWrite(std::error_code error);
    void Fail(const std::string& reason);

    const std::shared_ptr<DownloadInfo> info_;
    Http::RequestId request_ = 0;
    std::ofstream file_;
    std::error_code writeError_;
};
