#pragma once

#include <memory>

#include "engine/time/Clock.h"
#include "game/mainscreen/UIMainGroupController.h"
#include "game/scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "support/Levels.h"
#include "util/DateTime.h"

// A player with thirty wins, who comes home on a day on which an event is open.
class EventTest : public LevelTest {
protected:
    EventTest(int year, int month, int day) {
        GoTo(year, month, day);
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 30;
        ClientMgr::Instance().BeforeEnterWorld(std::make_shared<EnterWorldParm>());
        EXPECT_TRUE(Comes([] { return UIMainGroupController::Instance() != nullptr; }));
        Play(1);
    }
    static void GoTo(int year, int month, int day) {
        Clock::SetWallTime(DateTime(year, month, day, 12).ToUtc().Milliseconds());
    }
};
