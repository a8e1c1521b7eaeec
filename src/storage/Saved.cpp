/*
 * Writes, reads and moves single saved values; only Set tells the StorageManager of a change.
 */
#include "storage/Saved.h"

#include "storage/StorageManager.h"

template <class T>
void SavedValue<T>::Set(Kept value, SetterKind kind) {
    // For texts null and empty differ, so the first empty text counts as a change.
    const bool differs = value != value_;
    if (!differs && (kind == Compared || kind == ComparedSave)) return;
    value_ = std::move(value);
    // A Plain write never counts, but one that differs is still marked for the disk.
    if (kind != Plain)
        StorageManager::CountChange(kind == CountedSave || kind == ComparedSave);
    else if (differs)
        StorageManager::MarkUnsaved();
}

template <class T>
bool SavedValue<T>::IsNull() const {
    if constexpr (isText) return !value_;
    return false;
}

template <class T>
void SavedValue<T>::Write(StorageWriter& writer) const {
    if (IsNull())
        writer.AddNull();
    else
        writer.Add(Get());
}

template <class T>
bool SavedValue<T>::Read(std::string_view, const StoredValue& value) {
    // Filled apart, so that a value that doesn't fit leaves the old one alone.
    T taken{};
    if (!TakeStored(value, taken)) return false;
    value_ = std::move(taken);
    return true;
}

template <class T>
void SavedValue<T>::TakeOver(SavedPart& other) {
    value_ = std::move(static_cast<SavedValue&>(other).value_);
}

// The templates' bodies are in this file, so a new type needs its line here.
template class SavedValue<bool>;
template class SavedValue<int>;
template class SavedValue<std::uint32_t>;
template class SavedValue<std::int64_t>;
template class SavedValue<std::uint64_t>;
template class SavedValue<float>;
template class SavedValue<double>;
template class SavedValue<std::string>;
