#pragma once

#include <string_view>

#include "engine/objects/Ref.h"
#include "storage/StorageText.h"

// Everything that the player keeps is a tree of records. A record declares each of its fields once:
//
//     // One room of the player's home.
//     class StorageRoom : public StorageBase {
//     public:
//         using StorageBase::StorageBase;
//         Saved<int, Compared> Id{this, "id"};
//         Saved<int, CountedSave> Level{this, "level", 1};           // With its first value.
//         Saved<std::string, Compared> Name{this, "name"};           // Without one a text is null.
//         StorageGuide Guide{this, "guide"};                         // A record inside this one.
//         StorageList<int> Order{this, "node_order", Sync::Save};
//         StorageDictionary<int, StorageNode> Nodes{this, "nodes"};  // Records by key.
//     };
//
// Reading, writing, resetting, uploading and inspecting all walk this declaration. The names in quotes stand
// in every player's save, so they stay as they are for ever, and so does what they name: a value of another
// kind is another field. Each field stands at the place that its table gives it: the file has the same order.
//
// The player may have a newer game on his other device. What only that one knows stays in its record as it
// was written, and is written again behind the fields.
//
// Times are milliseconds of the device's own date and time, counted as if it were UTC, unless a record says
// otherwise. 0 is never. What is marked as unused stays all the same: older versions and the server know it.
//
// The game uses the fields like plain members: room.Level = 3; room.Level += 1; if (room.Level > 2). A price
// and what it buys change within one call, so that no save can hold one without the other.

// One piece of the tree, with its name in the save: a value, a list, a map or a record.
class SavedPart {
public:
    // How the piece looks in a stored text.
    enum class Shape : char { Value, List, Object };

    SavedPart(StorageBase* parent, std::string_view name);
    virtual ~SavedPart() = default;
    SavedPart(const SavedPart&) = delete;

    // Back to the first value, or to nothing at all; it counts like any other write.
    virtual void Clear() = 0;

    // What follows is for those who walk the whole tree, and never counts as a change.

    virtual Shape InText() const { return Shape::Value; }
    virtual bool IsNull() const { return false; }
    virtual void Write(StorageWriter& writer) const = 0;
    // Takes a plain value: its own, or an item of this key. False when it doesn't fit; then nothing changes.
    virtual bool Read(std::string_view key, const StoredValue& value) { return false; }
    // The piece that takes the list or object of this key; none when nobody asked for it.
    virtual SavedPart* Open(std::string_view key) { return nullptr; }
    // Takes everything out of another piece of the same class.
    virtual void TakeOver(SavedPart& other) = 0;

    // ---- Spare: the game does without these ----

    std::string_view Name() const { return name_; }
    // The next piece of the same record; none after the last.
    SavedPart* Next() const { return next_; }

private:
    friend class StorageBase;
    std::string_view name_;
    SavedPart* next_ = nullptr;
};

// A record of the save. Those that are fields of another record keep their address for the whole run and only
// get new values. Those in lists and maps are made and go: keep them as a Ref, which then reads as empty.
class StorageBase : public SavedPart, public Object {
public:
    explicit StorageBase(StorageBase* parent = nullptr, std::string_view name = {})
        : SavedPart(parent, name) {}

    // All fields back to their first values, and all lists and maps empty. Nothing is kept.
    void Clear() override;

    // The field of this name, or none.
    SavedPart* Find(std::string_view name) const;

    Shape InText() const override { return Shape::Object; }
    void Write(StorageWriter& writer) const override;
    bool Read(std::string_view key, const StoredValue& value) override;
    SavedPart* Open(std::string_view key) override { return Find(key); }
    void TakeOver(SavedPart& other) override;

    // Keeps a value that no field can take, as it stands in the text.
    void Keep(std::string_view name, std::string_view value);

    // ---- Spare: the game does without these ----

    // The first field, in the order of the save.
    SavedPart* First() const { return first_; }

private:
    friend class SavedPart;
    std::string kept_;  // What Keep was given: "pets":[1,2],"luck":5
    SavedPart* first_ = nullptr;
    SavedPart* last_ = nullptr;
    mutable SavedPart* found_ = nullptr;  // Files name the fields in this order, so the next one is near.
};
