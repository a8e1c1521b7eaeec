#include <gtest/gtest.h>

#include "engine/system/Steps.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/PackedWorld.h"
#include "support/PlayedGame.h"

namespace {

Routine LookAround() {
    const auto room = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.Get(1);
    EXPECT_EQ(room->Nodes.Get(400101)->SelectedItemId.Get(), "400101_honey");
    EXPECT_EQ(room->Nodes.Get(400102)->SelectedItemId.Get(), "400102_woven");
    co_return;
}

// What every new player does, in the real game: nothing goes wrong, and nobody waits for him in vain.
TEST(FirstMinutes, LeadFromTheConsentToTheSecondPiece) {
    Steps::Register("look", [](const std::string&) { return LookAround; });
    PlayedGame().Play(ReadWhole("tests/deco/first_minutes.steps") + "\nlook\n");
}

}  // namespace
