#pragma once

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <vector>

#include "storage/StorageCollection.h"

// A saved list of plain values. Reading it works as with any vector; a place outside of it is an
// std::out_of_range, and then nothing has changed.
template <class T>
class StorageList : public StorageCollection {
    using Items = std::vector<T>;

public:
    StorageList(StorageBase* parent, std::string_view name, Sync sync = Sync::Later)
        : StorageCollection(parent, name, sync) {}

    int Count() const { return int(items_.size()); }
    typename Items::const_reference operator[](int index) const { return items_.at(std::size_t(index)); }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }
    bool Contains(const T& item) const { return std::ranges::find(items_, item) != end(); }
    template <class F>
    auto ConvertAll(F convert) const {
        std::vector<std::decay_t<decltype(convert(items_[0]))>> converted;
        std::ranges::transform(items_, std::back_inserter(converted), convert);
        return converted;
    }

    void Add(T item) {
        items_.push_back(std::move(item));
        OnStorageChanged();
    }
    void AddRange(const std::vector<T>& items) { InsertRange(Count(), items); }
    void Insert(int index, T item) { InsertRange(index, {std::move(item)}); }
    void InsertRange(int index, const std::vector<T>& items) {
        items_.insert(At(index, 0), items.begin(), items.end());
        OnStorageChanged();
    }
    // Replaces an item; the same once more is no change.
    void Set(int index, T item) {
        const auto place = At(index, 1);
        if (*place == item) return;
        *place = std::move(item);
        OnStorageChanged();
    }

    void Clear() override {
        WarnOfDeletion();
        items_.clear();
        OnStorageChanged();
    }
    // Removes the first of these; false when there is none.
    bool Remove(const T& item) {
        const auto found = std::ranges::find(items_, item);
        const bool isThere = found != items_.end();
        WarnOfDeletion();
        if (isThere) items_.erase(found);
        OnStorageChanged();
        return isThere;
    }
    template <class F>
    int RemoveAll(F matches) {
        WarnOfDeletion();
        const auto count = std::erase_if(items_, matches);
        OnStorageChanged();
        return int(count);
    }
    void RemoveAt(int index) { RemoveRange(index, 1); }
    void RemoveRange(int index, int count) {
        const auto first = At(index, count);
        WarnOfDeletion();
        items_.erase(first, first + count);
        OnStorageChanged();
    }
    void Reverse() {
        WarnOfNewOrder();
        std::ranges::reverse(items_);
        OnStorageChanged();
    }
    template <class F>
    void Sort(F isBefore) {
        WarnOfNewOrder();
        std::ranges::sort(items_, isBefore);
        OnStorageChanged();
    }

    Shape InText() const override { return Shape::List; }
    void Write(StorageWriter& writer) const override {
        writer.Open('[');
        for (const T& item : items_) writer.Add(item);
        writer.Close(']');
    }
    bool Read(std::string_view, const StoredValue& value) override {
        T item{};
        if (!TakeStored(value, item)) return false;
        items_.push_back(std::move(item));
        return true;
    }
    void TakeOver(SavedPart& other) override { items_ = std::move(static_cast<StorageList&>(other).items_); }

private:
    // The place of so many items from this one on.
    auto At(int index, int count) {
        if (index < 0 || count < 0 || index > Count() - count)
            throw std::out_of_range("outside of a saved list");
        return items_.begin() + index;
    }

    Items items_;
};

// A saved list of records. It makes them itself, and hands them out as a Ref.
template <class T>
requires std::is_base_of_v<StorageBase, T>
class StorageList<T> : public StorageCollection {
public:
    StorageList(StorageBase* parent, std::string_view name, Sync sync = Sync::Later)
        : StorageCollection(parent, name, sync) {}

    int Count() const { return int(items_.size()); }
    Ref<T> operator[](int index) const { return items_.at(std::size_t(index)).get(); }
    // for (const auto& item : node.Items) if (item->Status == 2) ...
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }
    // The first that matches, or none: Find([&](const StorageItem& item) { return item.Id == id; })
    template <class F>
    Ref<T> Find(F matches) const {
        const auto found = std::ranges::find_if(items_, [&](const auto& item) { return matches(*item); });
        return found == end() ? nullptr : found->get();
    }

    // A new record at the end, for the caller to fill: list.Add()->Id = 5;
    Ref<T> Add() {
        items_.push_back(std::make_unique<T>());
        OnStorageChanged();
        return items_.back().get();
    }
    void Clear() override {
        WarnOfDeletion();
        items_.clear();
        OnStorageChanged();
    }
    template <class F>
    int RemoveAll(F matches) {
        WarnOfDeletion();
        const auto count = std::erase_if(items_, [&](const auto& item) { return matches(*item); });
        OnStorageChanged();
        return int(count);
    }

    Shape InText() const override { return Shape::List; }
    void Write(StorageWriter& writer) const override {
        writer.Open('[');
        for (const auto& item : items_) item->Write(writer);
        writer.Close(']');
    }
    SavedPart* Open(std::string_view) override { return items_.emplace_back(std::make_unique<T>()).get(); }
    void TakeOver(SavedPart& other) override { items_ = std::move(static_cast<StorageList&>(other).items_); }

private:
    std::vector<std::unique_ptr<T>> items_;
};
