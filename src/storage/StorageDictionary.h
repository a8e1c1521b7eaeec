#pragma once

#include <tsl/ordered_map.h>

#include <memory>
#include <stdexcept>
#include <string>

#include "storage/StorageCollection.h"

// A saved map of plain values, in the order in which the keys came. Keys are int, std::int64_t or
// std::string.
template <class K, class V>
class StorageDictionary : public StorageCollection {
public:
    StorageDictionary(StorageBase* parent, std::string_view name, Sync sync = Sync::Later)
        : StorageCollection(parent, name, sync) {}

    int Count() const { return int(items_.size()); }
    bool Contains(const K& key) const { return items_.contains(key); }
    // The value of the key, or the other one when it is missing.
    V Get(const K& key, V otherwise = {}) const {
        const auto found = items_.find(key);
        return found == items_.end() ? otherwise : found->second;
    }
    // for (const auto& [id, count] : Bag) ...
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

    // Adds a key; one that is there already is an std::invalid_argument, and keeps its value.
    void Add(const K& key, V value) {
        if (!items_.emplace(key, std::move(value)).second)
            throw std::invalid_argument("a saved key was added twice");
        OnStorageChanged();
    }
    // Writes the value of the key, there or not; the same once more is no change.
    void Set(const K& key, V value) {
        auto [entry, isNew] = items_.emplace(key, value);
        if (!isNew && entry->second == value) return;
        if (!isNew) entry.value() = std::move(value);
        OnStorageChanged();
    }
    void Clear() override {
        WarnOfDeletion();
        items_.clear();
        OnStorageChanged();
    }
    // False when there was no such key.
    bool Remove(const K& key) {
        WarnOfDeletion();
        const bool isThere = items_.erase(key) > 0;
        OnStorageChanged();
        return isThere;
    }

    Shape InText() const override { return Shape::Object; }
    void Write(StorageWriter& writer) const override {
        writer.Open('{');
        for (const auto& [key, value] : items_) {
            writer.Key(key);
            writer.Add(value);
        }
        writer.Close('}');
    }
    bool Read(std::string_view name, const StoredValue& stored) override {
        K key{};
        V value{};
        if (!TakeKey(name, key) || !TakeStored(stored, value)) return false;
        items_.insert_or_assign(std::move(key), std::move(value));
        return true;
    }
    void TakeOver(SavedPart& other) override {
        items_ = std::move(static_cast<StorageDictionary&>(other).items_);
    }

private:
    tsl::ordered_map<K, V> items_;
};

// A saved map of records. It makes them itself, and hands them out as a Ref.
template <class K, class V>
requires std::is_base_of_v<StorageBase, V>
class StorageDictionary<K, V> : public StorageCollection {
public:
    StorageDictionary(StorageBase* parent, std::string_view name, Sync sync = Sync::Later)
        : StorageCollection(parent, name, sync) {}

    int Count() const { return int(items_.size()); }
    bool Contains(const K& key) const { return items_.contains(key); }
    // The record of the key, or none.
    Ref<V> Get(const K& key) const {
        const auto found = items_.find(key);
        return found == items_.end() ? nullptr : found->second.get();
    }
    // for (const auto& [id, room] : home.Rooms) if (room->Unlocked) ...
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

    // A new record for the caller to fill; a key that is there already is an std::invalid_argument.
    Ref<V> Add(const K& key) {
        const auto [entry, isNew] = items_.emplace(key, std::make_unique<V>());
        if (!isNew) throw std::invalid_argument("a saved key was added twice");
        OnStorageChanged();
        return entry->second.get();
    }
    // The record of the key, made when there is none yet.
    Ref<V> GetOrAdd(const K& key) {
        const Ref<V> known = Get(key);
        return known ? known : Add(key);
    }
    void Clear() override {
        WarnOfDeletion();
        items_.clear();
        OnStorageChanged();
    }
    bool Remove(const K& key) {
        WarnOfDeletion();
        const bool isThere = items_.erase(key) > 0;
        OnStorageChanged();
        return isThere;
    }

    Shape InText() const override { return Shape::Object; }
    void Write(StorageWriter& writer) const override {
        writer.Open('{');
        for (const auto& [key, record] : items_) {
            writer.Key(key);
            record->Write(writer);
        }
        writer.Close('}');
    }
    SavedPart* Open(std::string_view name) override {
        K key{};
        if (!TakeKey(name, key)) return nullptr;
        return items_.insert_or_assign(std::move(key), std::make_unique<V>()).first->second.get();
    }
    void TakeOver(SavedPart& other) override {
        items_ = std::move(static_cast<StorageDictionary&>(other).items_);
    }

private:
    tsl::ordered_map<K, std::unique_ptr<V>> items_;
};
