/*
 * Holds entries in a list ordered by use, with a map of iterators into it for lookup. List, map
 * and byte total change together under the mutex.
 */
#include "assets/FileMemoryCacheManager.h"

#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(FileMemoryCacheManager);

}  // namespace

void FileMemoryCacheManager::AddDataToMemoryCache(const std::string& key, Data data) {
    // The size limit also lets the loop below end: an emptied cache has room for any file admitted
    // here.
    if (!data || key.empty() || data->size() >= maxSingleFileMemoryCacheSize) return;
    std::lock_guard lock(mutex_);
    if (const auto known = places_.find(key); known != places_.end()) Remove(known->second);
    while (size_ + data->size() > maxMemoryCacheSize) Remove(entries_.begin());
    size_ += data->size();
    places_[key] = entries_.insert(entries_.end(), {key, std::move(data)});
    DebugUtil::Log("File data memory cache size : {0}", size_);
}

FileMemoryCacheManager::Data FileMemoryCacheManager::GetDataFromMemoryCache(const std::string& key) {
    std::lock_guard lock(mutex_);
    const auto found = places_.find(key);
    if (found == places_.end()) return nullptr;
    // Splicing moves the node itself, so the iterator in places_ stays valid.
    entries_.splice(entries_.end(), entries_, found->second);
    return found->second->data;
}

void FileMemoryCacheManager::Remove(std::list<CacheEntry>::iterator entry) {
    size_ -= entry->data->size();
    places_.erase(entry->key);
    entries_.erase(entry);
}
