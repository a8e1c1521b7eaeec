/*
 * Tells whether a picture is in the memory cache, and drops the callbacks that wait for an
 * address.
 */
#include "assets/NetworkFileIOManager.h"

bool NetworkFileIOManager::IsImageDownloaded(const std::string& url) const {
    return !url.empty() && FileMemoryCacheManager::Instance().GetDataFromMemoryCache(Url2Key(url));
}

void NetworkFileIOManager::RemoveGetFileBytesResponse(const std::string& url) {
    const auto waiting = downloadingActions_.find(Url2Key(url));
    // The entry itself stays, and the download isn't stopped here.
    if (waiting != downloadingActions_.end()) waiting->second.Clear();
}
