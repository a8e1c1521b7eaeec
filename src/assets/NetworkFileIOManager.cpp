/*
 * Answers from the memory cache when it can, and otherwise gathers the callbacks for one address
 * until its single request ends. GetFileBytesWithUrl joins or starts that request; OnAnswer keeps
 * good bytes and then calls everyone who waits. Cache and waiting list share the same key, the MD5
 * of the address.
 */
#include "assets/NetworkFileIOManager.h"

#include "assets/formats/AssetUtils.h"
#include "engine/system/Http.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(NetworkFileIOManager);

constexpr double timeout = 60;

}  // namespace

std::string NetworkFileIOManager::Url2Key(const std::string& url) {
    return url.empty() ? "" : AssetUtils::CreateMD5(url);
}

NetworkFileIOManager::Data NetworkFileIOManager::GetFileBytesWithUrl(const std::string& url,
                                                                     Response callback) {
    if (url.empty()) {
        DebugUtil::LogWarning("GetFileBytesWithUrl url is null or empty");
        return nullptr;
    }
    const std::string key = Url2Key(url);
    if (const Data data = FileMemoryCacheManager::Instance().GetDataFromMemoryCache(key)) {
        callback(true, data, 0);
        return data;
    }
    // Only the first caller inserts the key and sends a request; a second one finds it and just
    // adds its callback.
    const auto [waiting, isNew] = downloadingActions_.try_emplace(key);
    waiting->second.Add(std::move(callback));
    if (isNew) DownloadFile(url);
    return nullptr;
}

void NetworkFileIOManager::DownloadFile(const std::string& url) {
    Http::Send(
        {.url = url, .timeout = timeout, .largestBody = FileMemoryCacheManager::maxSingleFileMemoryCacheSize},
        Bound(this, [this, url](const Http::Answer& answer) { OnAnswer(url, answer); }));
}

// Only what has come whole is kept. Whoever hears of it may ask for the next file, or for the same again.
void NetworkFileIOManager::OnAnswer(const std::string& url, const Http::Answer& answer) {
    const bool isAnswered = answer.state == Http::State::Finished;
    // Status 0 stands for a request that didn't finish, but cache hits report 0 too, so success
    // must be read from the flag.
    const int status = isAnswered ? answer.status : 0;
    const bool isSuccess = answer.IsGood();
    if (isAnswered)
        DebugUtil::Log("download finished : {0} , isSuccess : {1} , StatusCode : {2}", url, isSuccess,
                       status);
    else
        DebugUtil::LogError("download unfinished : {0}", url);
    const std::string key = Url2Key(url);
    const auto data = std::make_shared<std::string>(answer.body);
    if (isSuccess) FileMemoryCacheManager::Instance().AddDataToMemoryCache(key, data);
    // Taken out before the call, so that a callback asking for this address again doesn't add to
    // the signal that is running.
    auto waiting = downloadingActions_.extract(key);
    waiting.mapped()(isSuccess, data, status);
}
