#pragma once

#include <optional>

#include "storage/CappedSum.h"
#include "storage/StorageBase.h"

// What a write to a field does besides. A counted change goes to the server, too; one that saves is on the
// disk a frame later, and any other within a second.
enum SetterKind {
    Plain,         // Counts nothing: the server hears of it with somebody else's change.
    Counted,       // Counts every write,
    CountedSave,   // and saves.
    Compared,      // Counts a write that changes something,
    ComparedSave,  // and saves.
};

// One saved value, whatever a write to it does. T is int, std::uint32_t, std::int64_t, std::uint64_t, float,
// double, bool or std::string.
template <class T>
class SavedValue : public SavedPart {
public:
    // A text that never had a value is null: it reads as empty, and still differs from an empty one.
    static constexpr bool isText = std::is_same_v<T, std::string>;
    using Kept = std::conditional_t<isText, std::optional<std::string>, T>;

    const T& Get() const {
        static const T none{};
        if constexpr (isText)
            return value_ ? *value_ : none;
        else
            return value_;
    }
    operator const T&() const { return Get(); }
    const T* operator->() const requires isText { return &Get(); }
    friend bool operator==(const SavedValue& a, const T& b) requires isText { return a.Get() == b; }

    // Writes it without telling anybody, for a stamp that the save itself makes.
    void Stamp(T value) { value_ = std::move(value); }

    bool IsNull() const override;
    void Write(StorageWriter& writer) const override;
    bool Read(std::string_view key, const StoredValue& value) override;
    void TakeOver(SavedPart& other) override;

protected:
    SavedValue(StorageBase* parent, std::string_view name, Kept value)
        : SavedPart(parent, name), value_(std::move(value)) {}
    void Set(Kept value, SetterKind kind);

    Kept value_;
};

// A field of a record: its type, what a write does, its name in the save, its first value.
template <class T, SetterKind kind>
class Saved : public SavedValue<T> {
    using Base = SavedValue<T>;
    using typename Base::Kept;
    struct NoFirst {};

public:
    Saved(StorageBase* parent, std::string_view name, Kept first = {}) : Base(parent, name, first) {
        if constexpr (!Base::isText) first_ = first;
    }

    Saved& operator=(T value) { return this->Set(std::move(value), kind), *this; }
    Saved& operator=(const Saved& other) { return this->Set(other.value_, kind), *this; }
    // Sums stop at the ends of their type: nobody gets poor by winning too much.
    Saved& operator+=(T more) requires std::is_integral_v<T> { return *this = CappedSum(this->value_, more); }
    Saved& operator-=(T less) requires std::is_integral_v<T> {
        return *this = CappedDifference(this->value_, less);
    }

    // Texts become empty, not null.
    void Clear() override {
        if constexpr (Base::isText)
            *this = std::string();
        else
            *this = first_;
    }

private:
    [[no_unique_address]] std::conditional_t<Base::isText, NoFirst, T> first_{};
};
