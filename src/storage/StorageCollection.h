#pragma once

#include "storage/StorageBase.h"
#include "storage/StorageText.h"

// What a list or map asks for when it has changed, besides being counted: nothing, so that it is on the disk
// within a second; a save in the next frame; that and an upload.
enum class Sync { Later, Save, SaveAndUpload };

// What lists and maps of the save have in common. Each of their changes counts once; reading counts nothing.
class StorageCollection : public SavedPart {
public:
    StorageCollection(StorageBase* parent, std::string_view name, Sync sync)
        : SavedPart(parent, name), sync_(sync) {}

protected:
    void OnStorageChanged() const;
    // Progress rarely gets less, so the log tells of it.
    static void WarnOfDeletion();

private:
    Sync sync_;

protected:
    // ---- Spare: the game does without these ----

    static void WarnOfNewOrder();
};
