/*
 * Checks what happens when the game is paused, resumed and closed: music, callbacks, and the
 * events meant for the analytics server. Those events are read from the queue of BIManager, where
 * they wait to be sent. TakeTold returns only what was added since its last call, so tests call it
 * once beforehand to drop what came earlier.
 */
#include <gmock/gmock.h>

#include "core/GamePauseManager.h"
#include "core/audio/KitAudioManager.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"
#include "network/BIManager.h"
#include "protocol/BiEventNames.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "scenes/SceneFsm.h"
#include "support/Game.h"
#include "support/Global.h"
#include "support/Saves.h"

namespace {

using testing::ElementsAre;
namespace Protocol = QuorraKit::Network::API::Protocol;

class PauseTest : public GameTest {
protected:
    static void SetUpTestSuite() { NameServer(); }
    // Drops what the start of the game has already reported.
    PauseTest() { TakeTold(); }

    // What the analytics server will hear of the game since the last call, as the events' numbers.
    std::vector<int> TakeTold() {
        const auto waiting = BIManager::Instance().WaitingEvents();
        std::vector<int> told;
        // The index belongs to the fixture and goes on where the last call stopped, which relies
        // on new events being added at the end. It also moves past entries of other types, so they
        // aren't looked at twice.
        for (; known_ < waiting.size(); ++known_) {
            if (waiting[known_]->payload_type() != "BiEventRovanti") continue;
            Protocol::BiEventRovanti report;
            report.ParseFromString(waiting[known_]->payload());
            told.push_back(report.game_event().game_event_type());
        }
        return told;
    }

private:
    std::size_t known_ = 0;
};

TEST_F(PauseTest, TheGameFallsSilentAndComesBack) {
    ASSERT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
    TakeTold();
    auto& music = QuorraKit::AudioManager::Instance();
    const int tune = music.PlayMusic("Audios/BGM/BGM_Home_1", 1, true);
    // Runs on the way back, not on the pause, and only once: the second round below stays silent.
    GamePauseManager::Instance().AddCallback([] { Recorder::Say("back"); });

    Program::SetPaused(true);
    EXPECT_TRUE(music.GetMusicAudio(tune)->paused());
    EXPECT_THAT(TakeTold(), ElementsAre(BiEventRovanti::GAME_EVENT_APP_PAUSE));
    EXPECT_EQ(Recorder::Said(), "");
    Program::SetPaused(false);
    EXPECT_FALSE(music.GetMusicAudio(tune)->paused());
    EXPECT_EQ(Recorder::Said(), "back");
    Program::SetPaused(true);
    Program::SetPaused(false);
    EXPECT_EQ(Recorder::Said(), "");
}

using PauseReasonTest = WorldTest;

TEST_F(PauseReasonTest, TheReasonsOfAPauseAddUpAndEndWithIt) {
    Global<GamePauseManager> pauses;
    for (const auto reason : {PauseReasonMask::Pay, PauseReasonMask::Share})
        pauses.RegisterPauseReason(reason);
    // The first pause reports both reasons in one number, 24. They are forgotten when it ends, so
    // the second pause reports 0.
    for (const bool pause : {true, false, true, false}) pauses.OnApplicationPause(pause);
    std::string told;
    for (const std::string& line : Lines())
        if (const std::size_t at = line.find("reason = "); at != line.npos) told += line.substr(at) + " ";
    EXPECT_EQ(told, "reason = 24 reason = 0 ");
}

// Wherever the player closes the window, the game ends without a word.
TEST_F(PauseTest, TheGameEndsInOrderAtAnyMoment) {
    // The moments reach from the very start, while the game is still loading, to some time later.
    for (const float seconds : {0.0f, 0.05f, 0.3f, 0.6f, 2.0f}) {
        Play(seconds);
        TakeTold();
        // Tells every component what closing the window would. Earlier events were just dropped,
        // so exactly one report, that of quitting, may be waiting.
        ObjectWorld::Instance().Tell([](Component& component) { component.Quitting(); });
        EXPECT_THAT(TakeTold(), ElementsAre(BiEventRovanti::GAME_EVENT_APP_QUIT));
        End();
        EXPECT_EQ(Errors(), "") << "after " << seconds << " seconds";
        // Each round needs a running game, and the last one leaves one behind as well.
        Begin();
    }
}

}  // namespace
