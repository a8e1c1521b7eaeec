#pragma once

#include <algorithm>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <vector>

#include "storage/StorageCollection.h"

// What both kinds of saved lists have in common. A place outside of a list is an std::out_of_range, and then
// nothing has changed.
template <class Item>
class StorageItems : public StorageCollection {
public:
    StorageItems(StorageBase* parent, std::string_view name, Sync sync = Sync::Later)
        : StorageCollection(parent, name, sync) {}

    int Count() const { return int(items_.size()); }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }

    void AddRange(std::vector<Item> items) { InsertRange(Count(), std::move(items)); }
    void InsertRange(int index, std::vector<Item> items) {
        items_.insert(At(index, 0), std::make_move_iterator(items.begin()),
                      std::make_move_iterator(items.end()));
        OnStorageChanged();
    }
    void Clear() override {
        WarnOfDeletion();
        items_.clear();
        OnStorageChanged();
    }
    void RemoveAt(int index) { RemoveRange(index, 1); }
    void RemoveRange(int index, int count) {
        const auto first = At(index, count);
        WarnOfDeletion();
        items_.erase(first, first + count);
        OnStorageChanged();
    }

    Shape InText() const override { return Shape::List; }
    void TakeOver(SavedPart& other) override { items_ = std::move(static_cast<StorageItems&>(other).items_); }

    // ---- Spare: the game does without these ----

    void Reverse() {
        WarnOfNewOrder();
        std::ranges::reverse(items_);
        OnStorageChanged();
    }

protected:
    // The place of so many items from this one on.
    auto At(int index, int count) {
        if (index < 0 || count < 0 || index > Count() - count)
            throw std::out_of_range("outside of a saved list");
        return items_.begin() + index;
    }
    template <class F>
    int RemoveItems(F matches) {
        WarnOfDeletion();
        const auto count = std::erase_if(items_, matches);
        OnStorageChanged();
        return int(count);
    }

    std::vector<Item> items_;

    // ---- Spare: the game does without these ----

    template <class F>
    void SortItems(F isBefore) {
        WarnOfNewOrder();
        std::ranges::sort(items_, isBefore);
        OnStorageChanged();
    }
};

// A saved list of plain values. Reading it works as with any vector.
template <class T>
class StorageList : public StorageItems<T> {
    using StorageItems<T>::At, StorageItems<T>::items_, StorageItems<T>::OnStorageChanged;

public:
    using StorageItems<T>::StorageItems;

    typename std::vector<T>::const_reference operator[](int index) const {
        return items_.at(std::size_t(index));
    }
    bool Contains(const T& item) const { return std::ranges::find(items_, item) != items_.end(); }

    void Add(T item) {
        items_.push_back(std::move(item));
        OnStorageChanged();
    }

    // Removes the first of these; false when there is none.
    bool Remove(const T& item) {
        const auto found = std::ranges::find(items_, item);
        const bool isThere = found != items_.end();
        this->WarnOfDeletion();
        if (isThere) items_.erase(found);
        OnStorageChanged();
        return isThere;
    }
    template <class F>
    int RemoveAll(F matches) {
        return this->RemoveItems(matches);
    }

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

    // ---- Spare: the game does without these ----

    template <class F>
    auto ConvertAll(F convert) const {
        std::vector<std::decay_t<decltype(convert(items_[0]))>> converted;
        std::ranges::transform(items_, std::back_inserter(converted), convert);
        return converted;
    }
    void Insert(int index, T item) { this->InsertRange(index, {std::move(item)}); }
    // Replaces an item; the same once more is no change.
    void Set(int index, T item) {
        const auto place = At(index, 1);
        if (*place == item) return;
        *place = std::move(item);
        OnStorageChanged();
    }
    template <class F>
    void Sort(F isBefore) {
        this->SortItems(isBefore);
    }
};

// A saved list of records. It owns them, and hands them out as a Ref:
//
//     for (const auto& item : node.Items) if (item->Status == 2) ...
template <class T>
requires std::is_base_of_v<StorageBase, T>
class StorageList<T> : public StorageItems<std::unique_ptr<T>> {
    using Items = StorageItems<std::unique_ptr<T>>;
    using Items::At, Items::items_, Items::OnStorageChanged;

public:
    using Items::Items;

    Ref<T> operator[](int index) const { return items_.at(std::size_t(index)).get(); }
    // The first that matches, or none: Find([&](const StorageItem& item) { return item.Id == id; })
    template <class F>
    Ref<T> Find(F matches) const {
        const auto found = std::ranges::find_if(items_, [&](const auto& item) { return matches(*item); });
        return found == items_.end() ? nullptr : found->get();
    }

    // A new record at the end or elsewhere, for the caller to fill: list.Add()->Id = 5;
    Ref<T> Add() { return Insert(this->Count()); }
    Ref<T> Insert(int index) {
        const auto place = items_.insert(At(index, 0), std::make_unique<T>());
        OnStorageChanged();
        return place->get();
    }

    void Write(StorageWriter& writer) const override {
        writer.Open('[');
        for (const auto& item : items_) item->Write(writer);
        writer.Close(']');
    }
    SavedPart* Open(std::string_view) override { return items_.emplace_back(std::make_unique<T>()).get(); }

    // ---- Spare: the game does without these ----

    template <class F>
    auto ConvertAll(F convert) const {
        std::vector<std::decay_t<decltype(convert(*items_[0]))>> converted;
        for (const auto& item : items_) converted.push_back(convert(*item));
        return converted;
    }
    // Puts another record in the place of one, which is gone then.
    void Set(int index, std::unique_ptr<T> item) {
        *At(index, 1) = std::move(item);
        OnStorageChanged();
    }
    // False when the record isn't one of these.
    bool Remove(const T& item) {
        return RemoveAll([&](const T& other) { return &other == &item; }) > 0;
    }
    template <class F>
    int RemoveAll(F matches) {
        return this->RemoveItems([&](const auto& item) { return matches(*item); });
    }
    template <class F>
    void Sort(F isBefore) {
        this->SortItems([&](const auto& a, const auto& b) { return isBefore(*a, *b); });
    }
};
