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
    explicit EventTest(const DateTime& now) {
        GoTo(now);
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 30;
        ComeHome();
    }
    static void GoTo(const DateTime& now) { Clock::SetWallTime(now.ToUtc().Milliseconds()); }
    static void ComeHome() {
        ClientMgr::Instance().BeforeEnterWorld(std::make_shared<EnterWorldParm>());
        EXPECT_TRUE(Comes([] { return UIMainGroupController::Instance() != nullptr; }));
        Play(1);
    }
};
