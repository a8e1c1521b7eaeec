/*
 * Chains the fields of a record in the order of their declaration and walks this chain to find,
 * clear, write and move them.
 */
#include "storage/StorageBase.h"

// The name isn't copied, so its text has to outlive the part.
SavedPart::SavedPart(StorageBase* parent, std::string_view name) : name_(name) {
    if (!parent) return;
    (parent->last_ ? parent->last_->next_ : parent->first_) = this;
    parent->last_ = this;
}

SavedPart* StorageBase::Find(std::string_view name) const {
    // Goes round once from the field found last, so in file order the next one takes two
    // comparisons.
    if (!found_) found_ = first_;
    for (SavedPart* part = found_; part;) {
        if (part->name_ == name) return found_ = part;
        part = part->next_ ? part->next_ : first_;
        if (part == found_) break;
    }
    return nullptr;
}

void StorageBase::Clear() {
    for (SavedPart* part = first_; part; part = part->next_) part->Clear();
    kept_.clear();
}

void StorageBase::Keep(std::string_view name, std::string_view value) {
    StorageWriter(kept_, true).Key(name);
    kept_ += value;
}

void StorageBase::Write(StorageWriter& writer) const {
    writer.Open('{');
    for (const SavedPart* part = first_; part; part = part->next_) {
        if (part->IsNull() && !writer.withNulls) continue;
        writer.Key(part->name_);
        part->Write(writer);
    }
    if (!kept_.empty()) writer.AddMembers(kept_);
    writer.Close('}');
}

bool StorageBase::Read(std::string_view key, const StoredValue& value) {
    SavedPart* part = Find(key);
    // Lists and records are refused here; they are filled through Open.
    return part && part->InText() == Shape::Value && part->Read({}, value);
}

void StorageBase::TakeOver(SavedPart& other) {
    // Both chains are walked in step, so the two records have to be of the same class.
    SavedPart* from = static_cast<StorageBase&>(other).first_;
    for (SavedPart* part = first_; part; part = part->next_, from = from->next_) part->TakeOver(*from);
    kept_ = std::move(static_cast<StorageBase&>(other).kept_);
}
