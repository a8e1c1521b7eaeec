/*
 * Turns file names into addresses on the server and queues them as downloads, and also gives
 * downloads up. Both forms of DownloadInSeconds end in Enqueue: one is told the MD5, the other
 * takes it from the file's name.
 */
#include "assets/DownloadManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "assets/DownloadInfo.h"
#include "assets/FilePathTools.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

static std::string AddressOf(const std::string& file) {
    return FilePathTools::AssetBundleDownloadPath() + "/" + StringUtils::EscapePathForAddress(file);
}

std::shared_ptr<DownloadInfo> DownloadManager::DownloadInSeconds(const std::string& directoryName,
                                                                 const std::string& filename,
                                                                 const std::string& md5,
                                                                 Callback<const DownloadInfo&> onComplete,
                                                                 Callback<int, int> onProgressChange) {
    const std::string name = FilePathTools::NormalizePath(filename);
    const auto info = Enqueue(name, md5, AddressOf(directoryName + "/" + name), false, std::move(onComplete));
    info->onProgressChange.Add(std::move(onProgressChange));
    return info;
}

std::shared_ptr<DownloadInfo> DownloadManager::DownloadInSeconds(const std::string& directoryName,
                                                                 const std::string& fileNameWithMd5,
                                                                 ActivityResType resType,
                                                                 Callback<const DownloadInfo&> onComplete) {
    const std::string file = FilePathTools::NormalizePath(fileNameWithMd5);
    // Without its ending the name is cut at the underscores: "a_b_7_x.ab" gives a, b, 7 and x. If
    // there is no ".ab", rfind gives npos and the whole name is cut.
    std::vector<std::string> parts = StringUtils::Split(file.substr(0, file.rfind(".ab")), '_');
    std::string url;
    // With fewer than three parts, or the kind Non, the address stays empty, and the download is
    // still queued that way.
    if (parts.size() < 3 || resType == ActivityResType::Non)
        DebugUtil::LogError("DownloadInfo Error:{0} of kind {1}", file, int(resType));
    else
        url = AddressOf((resType == ActivityResType::Bundle ? "bundles/" : "activities/") + directoryName +
                        "/" + file);
    const std::string md5 = parts.back();
    // Drops the last two parts, the MD5 and the one before it, so "a_b_7_x.ab" is queued as
    // "a/b.ab". The max keeps one part when there are fewer than three; the subtraction could
    // otherwise wrap round below zero.
    parts.resize(std::max<std::size_t>(parts.size(), 3) - 2);
    return Enqueue(fmt::format("{}.ab", fmt::join(parts, "/")), md5, url, false, std::move(onComplete));
}

void DownloadManager::AbortDownloadTask(const std::string& fileName) {
    // Compared as given: DownloadInSeconds normalizes its names, this doesn't.
    AbortWhere([&](const DownloadInfo& info) { return info.fileName == fileName; });
}

static Routine OneFrame() { co_await NextFrame(); }

// The downloads are given up before this returns. The routine behind the handle just lets one
// frame pass, for callers that wait on it.
RoutineHandle DownloadManager::StopAllDownloadTask() {
    AbortAllDownloadTask();
    return Start(OneFrame());
}
