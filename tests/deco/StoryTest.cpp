/*
 * Plays scenes from small tables written in the tests, so that the results don't hang on the
 * game's own story. The fixture goes home, empties the table and plays two seconds. A test that
 * needs lines then reads its own, starts a scene by its occasion, by its id or through the check
 * at home, and taps through it. What counts afterwards is the record of told scenes, the open
 * windows or the calls of the end handler. The story, the storage and the windows are shared, so
 * the steps within a test build on one another.
 */
#include "config/localization/LocalizationManager.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/draw/Graphic.h"
#include "engine/system/Program.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UIRect.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// At home, where nobody has anything to tell yet.
class StoryTest : public LevelTest {
protected:
    StoryTest() {
        Press(UINameConst::UILogin, "ButtonGroup/PlayButton");
        Comes(IsAtHome);
        ReadTable("");
        Play(2);
    }
    ~StoryTest() override { StoryDataConfigManager::Instance().InitConfigs(); }

    static StorySubSystem& Story() { return StorySubSystem::Instance(); }
    static StorageStory& Told() { return StorageManager::Instance().GetStorage<StorageMain>()->StoryData; }

    // Lines in place of the game's own, all by person 1 unless they say otherwise.
    static void ReadTable(const std::string& rows) {
        // The rows go into the array as they are, so they need commas between them, and an empty
        // text gives a story without lines. The lines have to be read before the triggers are set
        // up from them.
        files["Configs/Home/storydata"] =
            R"({"npc": [{"npcid": 1, "spine_name": "companion"}, {"npcid": 2, "spine_name": "dog"},
                        {"npcid": 3, "spine_name": "neighbour"}], "story": [)" +
            rows + "]}";
        StoryDataConfigManager::Instance().InitConfigs();
        Story().InitStoryTrigger();
    }
    static UIWindow* Window() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIStory); }
    static void Tap(const char* button) {
        // Without a story window this does nothing, so a test may go on tapping after a scene has
        // ended.
        if (UIWindow* window = Window()) window->SimulateButtonClick(button);
    }
    static bool HearOut() {
        // Taps at every check until no scene shows, whatever the number of its lines. With no
        // scene showing it succeeds at once, so a test has to check by itself that one has begun.
        return Comes([] {
            Tap("Root/MaskButton");
            return !Story().IsShowing();
        });
    }
};

TEST_F(StoryTest, TheFirstSceneWhoseOccasionHasComeIsToldOnce) {
    ReadTable(
        R"({"id": 1, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400101,400102"},
                 {"id": 2, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400102"},
                 {"id": 3, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400102"},
                 {"id": 4, "npc_id": 1, "emotion_id": "idle", "triggerType": 4, "triggerParam": "10005"},
                 {"id": 5, "npc_id": 1, "emotion_id": "idle", "triggerType": 7, "triggerParam": "4001", "storyGroup": 3},
                 {"id": 6, "npc_id": 1, "emotion_id": "idle", "triggerType": 7, "triggerParam": "4001", "storyGroup": 3},
                 {"id": 7, "npc_id": 1, "emotion_id": "idle", "triggerType": 7, "triggerParam": "4001", "storyGroup": 3},
                 {"id": 8, "npc_id": 1, "emotion_id": "idle", "triggerType": 5})");
    using enum StoryTriggerType;
    // A case may furnish a place first (owns) or set up the triggers again as a new login does
    // (isNextLogin); begins is the id of the scene that must start, and 0 means none. The order
    // matters. Scene 1 needs both places, so 400101 alone brings nothing and 400102 then brings
    // scene 1. The same occasion brings scene 2 only because scene 1 has been told.
    const struct {
        const char* when;
        StoryTriggerType type;
        int parameter, owns, begins;
        bool isNextLogin = false;
    } cases[] = {{"one of two places is still missing", RoomNode, 400101, 400101, 0},
                 {"both are there", RoomNode, 400102, 400102, 1},
                 {"the next one in the table", RoomNode, 400102, 0, 2},
                 {"another place was furnished", RoomNode, 400101, 0, 0},
                 {"another level", CompleteTileLevel, 10006, 0, 0},
                 {"its level", CompleteTileLevel, 10005, 0, 4},
                 {"a second time", CompleteTileLevel, 10005, 0, 0},
                 {"the first of a group", EnterRoom, 4001, 0, 5},
                 {"the second one, before the next login", EnterRoom, 4001, 0, 6},
                 {"after it the group is over", EnterRoom, 4001, 0, 0, true},
                 {"a scene by its own number", CloseBluePrintUI, 8, 0, 8}};
    for (const auto& [when, type, parameter, owns, begins, isNextLogin] : cases) {
        SCOPED_TRACE(when);
        if (owns) RoomManager::Instance().CurrentInRoom()->BuyNode(owns, {});
        if (isNextLogin) Story().InitStoryTrigger();
        EXPECT_EQ(Story().TriggerStory(type, parameter), begins != 0);
        if (!begins) continue;
        EXPECT_TRUE(HearOut());
        const auto& told = Told().FinishedStoryTrigger;
        // The scene told last stands at the end of the record, so this also shows that it was the
        // right one of several with the same occasion.
        EXPECT_EQ(told[told.Count() - 1], begins);
    }
}

TEST_F(StoryTest, TheLastWordsOfARoomComeBeforeTheFirstOfTheNext) {
    ReadTable(
        R"({"id": 1, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400101", "storyRoom": 1},
                 {"id": 2, "npc_id": 1, "emotion_id": "idle", "triggerType": 7, "triggerParam": "4002", "storyRoom": 2})");
    // Finishing the room unlocks room 2 while the scene of room 1 is still untold. That holds the
    // player back: the room to come to stays 1 until the scene has been heard, and only then
    // becomes 2.
    RoomManager::Instance().CurrentInRoom()->DebugFinish();
    EXPECT_EQ(RoomManager::Instance().GetCurrentUnlockedRoomId(), 2);
    EXPECT_EQ(Story().RoomToComeTo(), 1);
    ASSERT_TRUE(Story().TriggerStory(StoryTriggerType::RoomNode, 400101));
    EXPECT_TRUE(HearOut());
    EXPECT_EQ(Story().RoomToComeTo(), 2);
}

TEST_F(StoryTest, WhoeverQuitsBeforeASceneHearsItAtHisNextVisit) {
    ReadTable(R"({"id": 1, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400101"})");
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    // Nobody calls TriggerStory here, so the check has to find the scene by the place that the
    // player already owns.
    StateInHome::Instance().ExternalCheck();
    EXPECT_TRUE(Comes([] { return Story().IsShowing(); }));
}

// Taps in each moment of its first seconds, on the way on and on the way out.
TEST_F(StoryTest, ASceneEndsOnceWhateverIsTapped) {
    ReadTable(R"({"id": 1, "next_id": 2, "npc_id": 1, "position": 1, "skip": true, "emotion_id": "talk"},
                 {"id": 2, "next_id": 3, "npc_id": 2, "position": 1, "skip": true, "emotion_id": "talk"},
                 {"id": 3, "next_id": 4, "npc_id": 1, "position": 0, "skip": true, "emotion_id": "talk"},
                 {"id": 4, "npc_id": 1, "position": 0, "skip": true, "emotion_id": "talk"})");
    // Each way out is tried at 24 moments, from 0 to about 3.9 seconds, so that the taps fall into
    // different stages of the scene and also after its end.
    for (const char* way : {"Root/MaskButton", "Root/SkipButton", "back"})
        for (float moment = 0; moment < 4; moment += 0.17f) {
            SCOPED_TRACE(testing::Message() << way << " after " << moment);
            int ends = 0;
            Story().DEBUG_StartStory(1);
            Story().SetEndHandler([&ends] { ++ends; });
            // The comma puts both calls into the loop. For a moment of 0.17 it plays and taps
            // twice, so later moments reach later lines.
            for (float now = 0; now < moment; now += 0.1f) Play(0.1f), Tap("Root/MaskButton");
            // No time passes between the three taps, so the second and third come before anything
            // the first one set going has moved on.
            for (int tap = 0; tap < 3; ++tap) way == std::string("back") ? Program::PressBack() : Tap(way);
            EXPECT_TRUE(HearOut());
            // One more second gives a late second end the chance to be counted.
            Play(1);
            EXPECT_EQ(ends, 1);
        }
}

TEST_F(StoryTest, WhoeverListensStandsInTheShade) {
    ReadTable(R"({"id": 1, "next_id": 2, "npc_id": 2, "position": 1, "emotion_id": "idle"},
                 {"id": 2, "npc_id": 1, "position": 0, "emotion_id": "talk", "opposite_npc": 3,
                  "opposite_emotion_id": "idle"})");
    // "companion | dog in the shade"
    const auto seen = [] {
        std::string people;
        for (const char* side : {"Left", "Right"}) {
            if (side == std::string("Right")) people += " | ";
            const SceneObject* group =
                Window()->Owner().Find("Root/BottomGroup/" + std::string(side) + "NPCGroup");
            for (const auto& person : group->Find("CharacterImage")->Children())
                if (person->IsActive())
                    people += person->name +
                              (person->GetAll<Graphic>().front()->colour.r < 1 ? " in the shade" : "");
        }
        return people;
    };
    Story().DEBUG_StartStory(1);
    Play(2);
    EXPECT_EQ(seen(), " | dog");
    Tap("Root/MaskButton");
    Play(2);
    EXPECT_EQ(seen(), "companion | neighbour in the shade");
}

TEST_F(StoryTest, ASceneThatNobodyCanSeeLeadsOnAllTheSame) {
    ReadTable(R"({"id": 1, "next_id": 2, "npc_id": 77}, {"id": 2, "npc_id": 1, "stepFinishActionType": 1})");
    Story().DEBUG_StartStory(1);
    // The window doesn't open within the call that starts the scene, but only once time is played.
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINameEdit));
    Play(0.1f);
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINameEdit));
    // The missing person has to be reported, and nothing else.
    EXPECT_EQ(Errors(), "Can't get story npc 77");
}

TEST_F(StoryTest, TheBlueprintCoversTheRoomInEveryWindow) {
    const SceneObject& window = UIManager::Instance().OpenWindow(UINameConst::UIBluePrint)->Owner();
    Play(1);
    // A wide, a square and a tall window, since a plan that covers one shape may leave a gap in
    // another.
    for (const auto& [width, height] : {std::pair(1720, 720), std::pair(1000, 1000), std::pair(768, 1365)}) {
        Resize(width, height);
        Play(0.1f);
        const Rect screen = window.Rectangle()->WorldArea();
        const Rect plan = window.Find("BluePrint/BG")->Rectangle()->WorldArea();
        // The plan has to begin at the corner of the screen or beyond it. The 0.01 lets one that
        // ends exactly at the edge pass despite rounding.
        EXPECT_LT(plan.x, screen.x + 0.01f) << width;
        EXPECT_LT(plan.y, screen.y + 0.01f) << width;
    }
}

TEST_F(StoryTest, WhoeverAsksForTheNameGreetsThePlayerByIt) {
    // Scene 1 asks for the name when it ends, by its action 1. Scene 2 is the greeting that
    // follows the answer.
    ReadTable(
        R"({"id": 1, "npc_id": 1, "emotion_id": "idle", "triggerType": 2, "triggerParam": "400101", "stepFinishActionType": 1},
                 {"id": 2, "npc_id": 1, "emotion_id": "idle", "triggerType": 3})");
    const auto giveName = [] {
        ASSERT_TRUE(Press(UINameConst::UINameEdit, "Root/Button"));
        Play(1);
    };
    // Scene 1 hasn't been told at this point, so a name given here must not bring the greeting.
    UIManager::Instance().OpenWindow(UINameConst::UINameEdit);  // As the settings do.
    giveName();
    EXPECT_FALSE(Story().IsShowing()) << "a stranger greets him";

    // Whenever he quits, he comes back to what he hasn't heard to its end.
    const auto comesBack = [] {
        // Closing both windows and setting up the triggers again stands for quitting and logging
        // in. The stored progress stays, and it alone decides which scene comes back.
        for (const char* window : {UINameConst::UIStory, UINameConst::UINameEdit})
            UIManager::Instance().CloseWindow(window, true);
        Story().InitStoryTrigger();
        StateInHome::Instance().ExternalCheck();
        return Comes([] { return Story().IsShowing(); });
    };
    // Hearing the scene out isn't enough; the window for the name has to follow it.
    const auto isAsked = [] {
        return HearOut() &&
               Comes([] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINameEdit); });
    };
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    EXPECT_TRUE(Story().TriggerStory(StoryTriggerType::RoomNode, 400101));
    EXPECT_TRUE(comesBack()) << "while he is asked";
    EXPECT_TRUE(isAsked());
    // Scene 1 has been heard to its end here, but the name window was closed without an answer, so
    // the scene has to come again.
    EXPECT_TRUE(comesBack()) << "instead of answering";
    EXPECT_TRUE(isAsked());
    giveName();
    EXPECT_TRUE(Story().IsShowing());
    // The name is given by now, so what comes back is the greeting, and hearing it out is what
    // puts scene 2 on the record.
    EXPECT_TRUE(comesBack()) << "while he is greeted";
    EXPECT_TRUE(HearOut());
    EXPECT_TRUE(Told().FinishedStoryTrigger.Contains(2));
    EXPECT_FALSE(Story().IsGreetingDue());
}

TEST_F(StoryTest, TheNameIsAskedForAndUsed) {
    // Reads the name through the key that texts use for it, so the test covers its use as well as
    // its storage.
    const auto name = [] { return LocalizationManager::Instance().GetLocalizedString("&key.NAME"); };
    const struct {
        const char *typed, *called;
    } cases[] = {{"", "Designer"},
                 {" Zoë 🙂 ", "Zoë 🙂"},
                 {"  ", "Zoë 🙂"},
                 {"1234567890123456789", "1234567890123456"},
                 {"123456789012345🙂", "123456789012345"}};
    for (const auto& [typed, called] : cases) {
        SCOPED_TRACE(typed);
        UIManager::Instance().OpenWindow(UINameConst::UINameEdit);
        // The field has to be the current one as soon as the window opens, without a tap on it.
        InputField* field = InputField::Current();
        ASSERT_TRUE(field);
        // In the empty case nothing is written, so the button meets the field just as the window
        // opened it.
        if (*typed) field->Write(typed);
        ASSERT_TRUE(Press(UINameConst::UINameEdit, "Root/Button"));
        Play(1);
        EXPECT_EQ(name(), called);
    }
}

}  // namespace
