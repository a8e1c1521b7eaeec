#pragma once

#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

#include "framework/Manager.h"

// Keeps the bytes of small files that were fetched a short while ago, such as players' portraits, so that
// they need not be read or fetched again. When there are too many, those go first that nobody has asked for
// the longest. Bytes are shared, never copied. Any thread may add and ask.
class FileMemoryCacheManager : public Manager<FileMemoryCacheManager> {
public:
    using Data = std::shared_ptr<const std::string>;

    static constexpr std::size_t maxMemoryCacheSize = 50 << 20;
    // One large file must not drive out all others: from this size on none is kept.
    static constexpr std::size_t maxSingleFileMemoryCacheSize = 5 << 20;

    void AddDataToMemoryCache(const std::string& key, Data data);
    // None when it isn't here, or no longer.
    Data GetDataFromMemoryCache(const std::string& key);

    // ---- Spare: the game does without these ----

    void ClearMemoryCache();
    std::size_t CurrentMemoryCacheSize();

private:
    struct CacheEntry {
        std::string key;
        Data data;
    };
    void Remove(std::list<CacheEntry>::iterator entry);

    std::mutex mutex_;
    std::list<CacheEntry> entries_;  // The one that was used last stands last.
    std::unordered_map<std::string, std::list<CacheEntry>::iterator> places_;
    std::size_t size_ = 0;
};
