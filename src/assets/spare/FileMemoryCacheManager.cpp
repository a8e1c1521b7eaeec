/*
 * Empties the memory cache and tells its size, both under one mutex, so a size is never read
 * halfway through the clearing.
 */
#include "assets/FileMemoryCacheManager.h"

void FileMemoryCacheManager::ClearMemoryCache() {
    std::lock_guard lock(mutex_);
    places_.clear();
    entries_.clear();
    size_ = 0;
}

std::size_t FileMemoryCacheManager::CurrentMemoryCacheSize() {
    std::lock_guard lock(mutex_);
    return size_;
}
