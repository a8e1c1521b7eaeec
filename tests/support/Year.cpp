/*
 * Fills the storage of the running game with a large amount of progress. Fill walks through the
 * records and puts something into their lists and maps; Win and Furnish then replace the made-up
 * levels and rooms with entries that fit together. StorageManager has to have its records by then.
 */
#include "support/Year.h"

#include <string>

#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"

namespace {

constexpr int wins = 12000;
constexpr int rooms = 60;
// That makes 60 * 28 * 3 = 5040 pieces of furniture.
constexpr int places = 28;  // In each room, with three things to choose from.

// Puts a few entries into every list and map of a record, and of the records in it.
void Fill(StorageBase& record) {
    for (SavedPart* part = record.First(); part; part = part->Next()) {
        // A record within a record is filled in place and gets no entries of its own.
        if (auto* inside = dynamic_cast<StorageBase*>(part)) {
            Fill(*inside);
            continue;
        }
        // Single values keep what they have; just the parts that can take several entries go on.
        if (part->InText() == SavedPart::Shape::Value) continue;
        for (std::uint64_t i = 1; i <= 20; ++i) {
            const std::string key = std::to_string(i);
            // Entries that are records are filled in turn, so a list inside a list gets 20 * 20 =
            // 400 entries. For others a number, a text and a truth value are tried in this order
            // until one is accepted.
            if (auto* item = dynamic_cast<StorageBase*>(part->Open(key)))
                Fill(*item);
            else
                part->Read(key, i) || part->Read(key, std::string_view(key)) || part->Read(key, true);
        }
    }
}

void Win(StorageM3Game& levels) {
    levels.PlayedLevelCount = levels.MainLevelCount = wins;
    // Takes out the entries that Fill has made, so that the list holds just the 12000 levels from
    // 10001 to 22000.
    levels.PlayedLevelIDs.Clear();
    for (int i = 1; i <= wins; ++i) {
        levels.PlayedLevelIDs.Add(10000 + i);
        levels.LevelPlayCount.Set(10000 + i, 1);
    }
}

void Furnish(StorageHome& home) {
    home.CurrentRoom = rooms;
    home.Rooms.Clear();
    for (int number = 1; number <= rooms; ++number) {
        const auto room = home.Rooms.Add(number);
        room->Id = number;
        room->Unlocked = true;
        room->AllInstalled = true;
        for (int place = 1; place <= places; ++place) {
            // Place 5 in room 3 becomes 3005. The numbers stay distinct as long as a room has
            // fewer than 1000 places.
            const int id = 1000 * number + place;
            const auto node = room->Nodes.Add(id);
            node->Id = id;
            node->Status = 2;
            room->NodeInstallOrder.Add(id);
            for (int choice = 1; choice <= 3; ++choice) {
                const auto item = node->Items.Add();
                item->Id = "furniture_" + std::to_string(id) + "_" + std::to_string(choice);
                item->Status = 2;
                // Overwritten with each choice, so the third one ends up selected:
                // "furniture_3005_3".
                node->SelectedItemId = item->Id;
            }
        }
    }
}

}  // namespace

void PlayForAYear() {
    const StorageManager& manager = StorageManager::Instance();
    // Fill goes first: the other two clear its entries where they need their own, and after them
    // it would add to theirs.
    Fill(*manager.GetStorage<StorageCommon>());
    Fill(*manager.GetStorage<StorageMain>());
    Fill(*manager.GetStorage<StorageTovel>());
    Fill(*manager.GetStorage<StorageM3Game>());
    Win(*manager.GetStorage<StorageM3Game>());
    Furnish(manager.GetStorage<StorageMain>()->HomeData);
}
