#pragma once

#include <map>
#include <string>

#include "assets/FileMemoryCacheManager.h"
#include "engine/objects/Callback.h"

namespace Http {
struct Answer;
}

// Fetches small files by their web address, such as the pictures of letters, and remembers them for a while.
// However many windows ask for one at the same time, it is fetched once.
class NetworkFileIOManager : public Manager<NetworkFileIOManager> {
public:
    using Data = FileMemoryCacheManager::Data;
    using Response = Callback<bool, Data, int>;  // Whether it came, the bytes, and the server's status.

    // Gives the bytes, and calls back at once, when they are here; otherwise none, and calls back later. An
    // empty address is never answered.
    Data GetFileBytesWithUrl(const std::string& url, Response callback);

    // ---- Spare: the game does without these ----

    bool IsImageDownloaded(const std::string& url) const;
    // Nobody hears of this file any more. It comes all the same.
    void RemoveGetFileBytesResponse(const std::string& url);

private:
    static std::string Url2Key(const std::string& url);
    void DownloadFile(const std::string& url);
    void OnAnswer(const std::string& url, const Http::Answer& answer);

    std::map<std::string, Signal<bool, Data, int>> downloadingActions_;  // By key.
};
