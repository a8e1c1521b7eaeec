/*
 * Plays through level progression without boards and checks which level comes next, what the save
 * keeps and what a win pays. The fixture writes small JSON tables and has the config managers read
 * them before the game starts, so a test can change a table string, call ReadTables and go on with
 * the same save. Play turns a string of letters into opened levels and outcomes: Open asks
 * InGameLevelSubSystem for the level, and LevelDataModel takes the win or loss that moves the
 * saved progress on. Chests, coins, energy and the level rush are checked through the same calls.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "activity/ActivitySubSystem.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/audio/SoundSubSystem.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Clock.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "scenes/SceneFsm.h"
#include "shop/IAPGetPaidEvent.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/ResData.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelRushNews.h"
#include "tilegame/progression/M3ConfigManager.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A new player on his way through small tables, without boards: he wins and loses as a test says.
class LevelProgressTest : public SaveTest {
protected:
    // The tables are read before the game starts, and room 1 is unlocked after that, since it is a
    // row of homedata. The wall time is a fixed number of milliseconds, so absences are counted
    // from the same moment in each run. Energy is filled to the 5 of MaxUserEnergy.
    LevelProgressTest() {
        Clock::SetWallTime(1'900'000'000'000);
        ReadTables();
        Start();
        levels_.Init();
        rooms_.UnLockRoom(1);
        EnergyModel::Instance().SetEnergyFull();
    }

    // Sections that a test wants otherwise, by their names.
    std::map<std::string, std::string> sections;
    // Goes into the single row of the global table, behind MaxUserEnergy. A test that sets it
    // replaces the whole text, so it repeats Max_Level_Limit if it still wants that limit.
    std::string constants = R"("Max_Level_Limit": 100, "Loop_Level_Group": 2)";

    // Writes all tables and has them read again. The save stays as it is, so a test can change the
    // tables under a player who is already on his way. By default the main stream is group 1,
    // group 3 is where jumps lead, and group 2 is the loop behind the last level. In groupLevel
    // "11#14" is a span from first to last, while commas list single levels in the order in which
    // they are played.
    void ReadTables() {
        std::map<std::string, std::string> table = {
            {"global",
             R"([{"LevelDiff_Lowest": 3, "VictoryAsFailItemCount": 3, "VictoryAsFailReviveCount": 1}])"},
            {"level_config", Rows("{{\"id\": {}, \"difficulty\": 9, \"layout\": 1}}", 1, 39)},
            {"level_group", R"([{"id": 1, "groupType": "9501", "groupLevel": "11#14"},
                                {"id": 2, "groupType": "9501", "groupLevel": "21,29,25"},
                                {"id": 3, "groupType": "3501,2#3301,1#4401,3#1301", "groupLevel": "31#35"}])"},
            {"level_count",
             Rows("{{\"levelCount\": {}, \"level_group\": 1, \"gotoGroup\": \"3\"}}", 1, 101)}};
        // A section from a test takes the place of the default one as a whole: a level_group with
        // two rows leaves no third group.
        for (const auto& [name, rows] : sections) table[name] = rows;
        std::string text;
        // The first section opens the object and the later ones bring a comma; the closing brace
        // is added with the file.
        for (const auto& [name, rows] : table) text += (text.empty() ? "{\"" : ", \"") + name + "\": " + rows;
        files["Configs/Home/leveldata"] = text + "}";
        files["Configs/Home/globaldata"] =
            R"({"global": [{"MaxUserEnergy": 5, )" + constants + R"(}], "resource": [], "boosts": []})";
        // Node 400104 names 400103 in its constraint, so it has no place until that one is bought.
        // The chest tests count on this.
        files["Configs/Home/homedata"] =
            R"({"world": [{"worldID": 1}], "room": [{"roomID": 1, "prefabPath_ID": 4001}],
                           "room_node": [{"id": 400101, "roomResID": 4001, "node_Constraint": [-1]},
                                         {"id": 400102, "roomResID": 4001, "node_Constraint": [-1]},
                                         {"id": 400103, "roomResID": 4001, "node_Constraint": [0]},
                                         {"id": 400104, "roomResID": 4001, "node_Constraint": [-1, 400103]}],
                           "room_reward": [{"id": 1, "roomResID": 4001, "nodeAmount": 9, "content": "201,1"}],
                           "tile": [{"id": 1}], )" +
            home + "}";
        files["Configs/Home/iapdata"] = R"({"all": [{"id": 1, "product_id": "chest", "price": 9.99},
                                                    {"id": 2, "product_id": "purse", "price": 9.98}]})";
        files["Configs/Home/homedata_old"] = "{}";
        MainDataConfigManager::Instance().InitConfigs();
        M3ConfigManager::Instance().InitConfigs();
        IapDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        rooms_.Release();
    }
    // Sections beside those without which there is no home.
    std::string home = R"("levelcount2chest": )" + Rows("{{\"levelCount\": {}}}", 1, 101);

    // Builds a JSON array with one row for each number from first to last. Doubled braces are
    // fmt's way to write a single one, so "{{\"levelCount\": {}}}" from 1 to 2 gives
    // [{"levelCount": 1}, {"levelCount": 2}]. The opening bracket comes with the first row, so
    // last must not be below first.
    static std::string Rows(fmt::format_string<int&> row, int first, int last) {
        std::string rows;
        for (int i = first; i <= last; ++i) rows += (rows.empty() ? "[" : ", ") + fmt::format(row, i);
        return rows + "]";
    }

    static StorageM3Game& Saved() { return *Manager().GetStorage<StorageM3Game>(); }
    static LevelDataModel& Level() { return LevelDataModel::Instance(); }

    // Opens the next level, or the same one again.
    static int Open(bool retry = false) {
        // A retry keeps the level that was set before. Otherwise the level comes from the main
        // stream or a jump, and from the loop group once the limit is reached.
        if (!retry)
            Level().SetLevel(Levels().ReachMaxLimit() ? Levels().GetMaxLimitLevel()
                                                      : Levels().GetCurLevelID());
        // The level has to be set by now, because CurrLevelID is handed on to Levels() before
        // GameStart.
        Level().BeginPlay();
        Levels().BeginPlayLevel(Level().CurrLevelID());
        Level().GameStart(retry);
        return Level().CurrLevelID();
    }
    static InGameLevelSubSystem& Levels() { return InGameLevelSubSystem::Instance(); }

    // Plays "WLRP": wins, losses, losses after a revive, wins with three props. Gives the levels that came.
    std::string Play(const std::string& plays) {
        // "WWL" opens 11, 12 and 13; a further play would open 13 again as a retry, because
        // hasLost carries the loss over. It begins as false in each call, so a new Play asks for
        // the current level anew even if the last one ended with a loss.
        std::string levels;
        bool hasLost = false;
        for (const char play : plays) {
            levels += (levels.empty() ? "" : " ") + std::to_string(Open(hasLost));
            // Revives and props are reported before the outcome, since the outcome is judged by
            // them.
            if (play == 'R') Level().RecordResurrect();
            // Three props reach the VictoryAsFailItemCount of the default tables, so this win is
            // kept with the result 3 instead of 1.
            if (play == 'P') Level().UseItemSuccess(2, 3);
            hasLost = play == 'L' || play == 'R';
            hasLost ? Level().GameFailed() : Level().GameVictory();
        }
        return levels;
    }

private:
    // Members are constructed in this order before the constructor's body runs, which already uses
    // levels_ and rooms_, and they are destroyed in reverse.
    Routines routines_;
    Global<AdSubSystem> ads_;
    Global<ActivitySubSystem> activities_;
    Global<BattlePassSubSystem> pass_;
    Global<GuideSubSystem> guide_;
    Global<SoundSubSystem> sounds_;
    Global<InGameLevelSubSystem> levels_;
    Global<UserData> purse_;
    Global<PurchaseSubSystem> shop_;
    Global<PackGroupSubSystem> offers_;
    Global<RoomManager> rooms_;
};

// Group 1 has four levels, so the win on 14 leads back to 11. The loss on 13 moves nothing: six of
// the seven plays are wins, and the player stands at count 7.
TEST_F(LevelProgressTest, WinsLeadThroughTheGroupAndRoundAgain) {
    EXPECT_EQ(Play("WWLWWWW"), "11 12 13 13 14 11 12");
    EXPECT_EQ(Levels().GetLevelCountText(), "7");
}

TEST_F(LevelProgressTest, WhoeverStrugglesIsSentToOtherLevelsForSomeWins) {
    // In "LLWWWWW" the second loss on 11 picks the reason, but the jump waits until 11 is won.
    // Then 31 and 32 take the two wins that this reason lasts, and the main stream goes on with
    // 12, as if the wins elsewhere hadn't been. In "RLWWW" the second loss would bring two wins
    // elsewhere, but the revive came first and is stronger, so there is just one.
    const struct {
        const char* when;
        const char* plays;
        const char* levels;
    } cases[] = {{"lost once", "LWW", "11 11 12"},
                 {"lost twice in a row: two wins elsewhere, then back", "LLWWWWW", "11 11 11 31 32 12 13"},
                 {"lost after a revive: one win", "RWWW", "11 11 31 12"},
                 {"the stronger reason counts", "RLWWW", "11 11 11 31 12"},
                 {"what happens there has no effect", "LLWLLLWWWW", "11 11 11 31 31 31 31 32 12 13"}};
    for (const auto& [when, plays, levels] : cases) {
        SCOPED_TRACE(when);
        // Each case begins with an empty save, and so at level 11 without earlier results.
        Saved().Clear();
        EXPECT_EQ(Play(plays), levels);
    }
}

TEST_F(LevelProgressTest, ThreeEasyWinsLeadOnAtOnce) {
    // The type here has no number of wins behind it, and the jump lasts for one: 31 comes once and
    // then 14. Unlike a jump after losses, it begins with the very next level after the third win.
    sections["level_group"] = R"([{"id": 1, "groupLevel": "11#19"},
                                  {"id": 3, "groupType": "4301", "groupLevel": "31#35"}])";
    ReadTables();
    Levels().Init();
    EXPECT_EQ(Play("WWWWW"), "11 12 13 31 14");
    Saved().Clear();
    EXPECT_EQ(Play("WWPWWWW"), "11 12 13 14 15 16 31") << "a win with many props is a hard one";
    // The results are kept as "level#result". The 3 of level 13 breaks the row of easy wins, so
    // 14, 15 and 16 are needed before the jump. The win on 31, away from the main stream, is kept
    // as 2.
    const std::vector<std::string> results(Saved().SavedLevelRets.begin(), Saved().SavedLevelRets.end());
    EXPECT_THAT(results, ElementsAre("11#1", "12#1", "13#3", "14#1", "15#1", "16#1", "31#2"));
}

TEST_F(LevelProgressTest, AReasonGivesWayOnlyToAStrongerOne) {
    using enum LevelGroupType;
    // The reasons are inserted in turn, and the one in the save at the end is compared. From weak
    // to strong they are the long absence, two losses in a row, a loss after a revive, and the big
    // payment. A reason that no row of level_group names is dropped, whatever its strength.
    const struct {
        std::vector<LevelGroupType> reasons;
        LevelGroupType stays;
    } cases[] = {
        {{PlayIntervalMoreThan72Hours, FailContinueTwice}, FailContinueTwice},
        {{FailOnceAfterUseDiamond, FailContinueTwice}, FailOnceAfterUseDiamond},
        {{FailOnceAfterUseDiamond, SinglePayOver99Cents}, FailOnceAfterUseDiamond},  // It has no group.
        {{FailOnceAfterUseDiamond, SinglePayOver10Dollers}, SinglePayOver10Dollers}};
    for (const auto& [reasons, stays] : cases) {
        Saved().Clear();
        for (const LevelGroupType reason : reasons) Levels().InsertLevelGroup(reason);
        EXPECT_EQ(Saved().JumpCond4CurLevelGroup, int(stays));
        EXPECT_FALSE(Saved().UseJumpGroup) << "it begins after the next win";
    }
}

TEST_F(LevelProgressTest, ALongAbsenceBringsEasierLevels) {
    for (const int hours : {0, 71, 72}) {
        // The clock goes on from the last tap and not from the start. With 71 hours between two
        // taps nothing happens; with 72 the player is sent to group 3 at once, without a win in
        // between.
        Clock::SetWallTime(Clock::WallTime() + hours * 3600'000ll);
        Levels().TapPlayTile();
        EXPECT_EQ(Saved().JumpInLevelGroup, hours == 72 ? 3 : 0) << hours;
    }
}

TEST_F(LevelProgressTest, WhoeverPaysMuchGetsHisOwnLevels) {
    // The purse costs 9.98 and the chest 9.99, so the limit lies between them. The purse has to
    // come first, since the jump that the chest brings would still be in the save.
    for (const auto& [product, group] :
         std::vector<std::pair<const char*, int>>{{"purse", 0}, {"chest", 3}}) {
        EventDispatcher::Instance().DispatchEvent(IAPGetPaidEvent(product));
        // The save is looked at only after a frame has run.
        Frame();
        EXPECT_EQ(Saved().JumpInLevelGroup, group) << product;
    }
}

TEST_F(LevelProgressTest, AfterTheLastLevelOneGroupComesAgainAndAgain) {
    constants = R"("Max_Level_Limit": 3, "Loop_Level_Group": 2)";
    ReadTables();
    // Three wins reach the limit of 3, and from then on group 2 gives the levels in its own order:
    // 21, 29, 25 and 21 again. A loss there repeats the level, as elsewhere.
    EXPECT_EQ(Play("WWWWLWWW"), "11 12 13 21 29 29 25 21");
    // Wins in the loop don't count as passed levels. That is why a higher limit finds the player
    // at his fourth level, 14, and not further on.
    EXPECT_EQ(Levels().GetPassedLevelCount(), 3);

    constants = R"("Max_Level_Limit": 50, "Loop_Level_Group": 2)";
    ReadTables();
    EXPECT_EQ(Play("WW"), "14 11") << "new levels begin where the old ones ended";
}

TEST_F(LevelProgressTest, WhatTheTablesLackLocksNobodyIn) {
    Play("LLW");
    // The save now points into group 3, which the next tables no longer have.
    ASSERT_EQ(Levels().GetCurLevelID(), 31);
    sections["level_group"] = R"([{"id": 1, "groupLevel": "11#14"}, {"id": 2, "groupLevel": ""}])";
    ReadTables();
    Levels().Init();
    // Without its group the jump is given up, and the main stream goes on behind 11, the last
    // level won there.
    EXPECT_EQ(Levels().GetCurLevelID(), 12);
    Forgive(HasSubstr("JumpIn Level Group 3"));

    // A group that gives no level is answered with 0 and one complaint for each call, not with a
    // crash.
    EXPECT_EQ(Levels().GetMaxLimitLevel(), 0);
    EXPECT_EQ(Levels().GetNextPhase1Level(2), 0);
    EXPECT_EQ(Errors(), "Can't find level group 2\nCan't find level group 2");

    sections["level_config"] = R"([{"id": 11}, {"id": 14}])";
    ReadTables();
    Levels().Init();
    // Levels 12 and 13 are gone from level_config. The search passes over them to 14 and then goes
    // round to 11.
    EXPECT_EQ(Play("WW"), "14 11");
}

TEST_F(LevelProgressTest, TheMainStreamGetsHarderForGood) {
    // With MainStreamDiff2LevelCounts at 2, counts 1 and 2 come from level_group, and from count 3
    // on level_group_1 and gotoGroup_1 are in force. So 21 follows 12, and two losses on 29 lead
    // to group 3, where 31 is the first level.
    sections["global"] = R"([{"MainStreamDiff2LevelCounts": 2, "VictoryAsFailItemCount": 9,
                              "VictoryAsFailReviveCount": 9}])";
    // A group may be written as a number or as text: both "2" and 3 are read.
    sections["level_count"] = Rows(
        "{{\"levelCount\": {}, \"level_group\": 1, \"level_group_1\": \"2\", \"gotoGroup_1\": 3, "
        "\"level_group_3\": 5, \"gotoGroup_3\": \"6,7\"}}",
        1, 10);
    ReadTables();
    EXPECT_EQ(Play("WWWLLW"), "11 12 21 29 29 29");
    EXPECT_EQ(Levels().GetCurLevelID(), 31);

    // The third stage has columns of its own. The second has none and takes the group from the
    // plain column, while its list of jumps stays empty, since there is no plain gotoGroup either.
    const LevelCountDataJson& row = *M3ConfigManager::Instance().GetLevelCountData(1);
    EXPECT_EQ(row.LevelGroup(3), 5);
    EXPECT_THAT(row.JumpGroups(3), ElementsAre(6, 7));
    EXPECT_EQ(row.LevelGroup(2), 1) << "what isn't named is as at first";
    EXPECT_THAT(row.JumpGroups(2), testing::IsEmpty());
}

TEST_F(LevelProgressTest, TheLastResultsAreAllAlikeOrNot) {
    // isWin tells which result is asked for, and isSo is the answer expected for the last count
    // plays. "LWWW" has three wins at its end but not four. A win with many props is neither a win
    // nor a loss here, so "WWP" gives false for both. Fewer plays than asked for also give false,
    // and more than 10 can't be asked for.
    const struct {
        const char* plays;
        int count;
        bool isWin, isSo;
    } cases[] = {{"LWWW", 3, true, true},  {"LWWW", 4, true, false}, {"WLL", 2, false, true},
                 {"WLL", 3, false, false}, {"WWP", 1, true, false},  {"WWP", 1, false, false},
                 {"WW", 3, true, false},   {"WW", 11, true, false}};
    for (const auto& [plays, count, isWin, isSo] : cases) {
        SCOPED_TRACE(testing::Message() << plays << " " << count);
        Saved().Clear();
        Play(plays);
        EXPECT_EQ(Levels().CheckContinueLevelRet(count, isWin), isSo);
        EXPECT_EQ(Errors(), count <= 10 ? "" : "Ask Continul Level Ret for 11 max 10");
    }
}

TEST_F(LevelProgressTest, ALevelGetsEasierForThoseWhoKeepLosingIt) {
    // The three numbers of lowering are the losses for one step, the kinds that a step takes away,
    // and the most steps. With "2;1;3" five losses make two steps, 12 - 2 = 10, and eight make
    // four, cut to three, 12 - 3 = 9. A first number of 0 gives all steps after one loss: 12 - 2 *
    // 2 = 8. With "1;4;5" three losses would lead to 12 - 3 * 4 = 0, so LevelDiff_Lowest holds it
    // at 3 and an error is logged.
    const struct {
        const char* lowering;
        int losses, kinds;
    } cases[] = {{"2;1;3", 1, 12}, {"2;1;3", 5, 10}, {" 2;1;3 ", 8, 9},
                 {"", 8, 12},      {"0;2;2", 1, 8},  {"1;4;5", 3, 3}};
    for (const auto& [lowering, losses, kinds] : cases) {
        SCOPED_TRACE(testing::Message() << lowering << " after " << losses);
        sections["level_config"] = fmt::format(
            R"([{{"id": 11, "difficulty": 12, "difficultyLow": "{}"}}, {{"id": 12, "difficulty": 12}}])",
            lowering);
        ReadTables();
        Saved().Clear();
        Play(std::string(losses, 'L'));
        EXPECT_EQ(Levels().AdjustLevelDiffculty(11), kinds);
        // Level 12 has no lowering and keeps its 12 kinds, however often 11 was lost.
        EXPECT_EQ(Levels().AdjustLevelDiffculty(12), 12);
        EXPECT_EQ(Errors(), kinds == 3 ? "level 11 diff low to 0" : "") << "a table that lowers too far";
    }
}

TEST_F(LevelProgressTest, TheFirstOfTwoBoardsStaysUntilTheLevelIsWon) {
    sections["level_config"] =
        R"([{"id": 11, "firstStageLevelGroup": 2}, {"id": 12, "firstStageLevelGroup": 2},
                                   {"id": 13}, {"id": 14}, {"id": 21, "difficulty": 5}, {"id": 25}, {"id": 29}])";
    ReadTables();
    Levels().Init();
    std::vector<int> first;
    // Level 11 is lost and then won with the same first board, 21. Only the win moves group 2 on,
    // so 12 gets 29. Level 13 names no such group and has one board.
    for (const char* play : {"L", "W", "W", "W"}) {
        Play(play);
        first.push_back(Level().HasPhase1() ? Level().Phase1Level()->id : 0);
    }
    EXPECT_THAT(first, ElementsAre(21, 21, 29, 0));
    // The progress may run past the end of the group: 7 in a group of three levels is 7 % 3 = 1,
    // which is 29, the second one.
    Saved().Phase1LevelGroupProgress.Set(2, 7);
    EXPECT_EQ(Levels().GetNextPhase1Level(2), 29);
}

// ---- One outcome ----

// Whatever else ends, closes or lands late.
TEST_F(LevelProgressTest, APlayHasOneOutcome) {
    std::vector<std::string> told;
    // These three events carry EventData, which the cast in the handler relies on. The flag goes
    // into the text, so a pause that ends would be seen as "m3GamePause" without " on".
    for (const char* key : {M3GameEvent::M3_GAME_PAUSE, M3GameEvent::M3_GAME_VICTORY,
                            M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT})
        EventDispatcher::Instance().AddEvent(key, [&](const BaseEvent& event) {
            told.push_back(event.type + (static_cast<const EventData&>(event).Boolean ? " on" : ""));
        });
    // Each entry holds the result that the save must end with and the call that ends the play. The
    // win on 11 leads to 12, which is then lost and, opened again, left.
    const std::pair<const char*, void (LevelDataModel::*)()> ends[] = {
        {"11#1", &LevelDataModel::GameVictory},
        {"12#0", &LevelDataModel::GameFailed},
        {"12#0", &LevelDataModel::GameForceQuit}};
    for (const auto& [result, end] : ends) {
        SCOPED_TRACE(result);
        Open();
        Level().GameResurrect();  // No outcome yet: he may still win.
        Frame();
        told.clear();
        (Level().*end)();
        // Counted right after the first outcome, so that its own entry is included and a later one
        // would show.
        const int results = Saved().SavedLevelRets.Count();
        Level().GamePause(false);
        Level().GameResurrect();
        Level().GameTimeUp();
        // The first outcome is among these too: even the same call twice must add neither an event
        // nor a result.
        for (const auto& [other, late] : ends) (Level().*late)();
        Frame();
        const bool isWin = end == &LevelDataModel::GameVictory;
        EXPECT_EQ(told, (isWin ? std::vector<std::string>{"m3GamePause on", "m3GameVictory"}
                               : std::vector<std::string>{"m3GamePause on"}));
        EXPECT_EQ(Saved().SavedLevelRets.Count(), results);
        EXPECT_EQ(Saved().SavedLevelRets[results - 1], result);
    }
    Forgive(testing::HasSubstr("Tile/UIResurgence"));  // The first of them finds no window here.
}

TEST_F(LevelProgressTest, AWinGivesBackTheEnergyThatThePlayTook) {
    auto& energy = EnergyModel::Instance();
    Open();
    EXPECT_EQ(energy.EnergyNumber(), 4);
    // Unlimited energy begins after the play has taken its one. The win still gives it back, since
    // what counts is what this play took and not how things stand at its end.
    energy.SetEnergyUnlimitedTimeDirectly(1000);
    Level().GameVictory();
    EXPECT_EQ(energy.EnergyNumber(), 5);

    energy.SetEnergy(2);
    Open();  // It costs nothing now,
    energy.SetEnergyUnlimitedTimeDirectly(0);
    Level().GameVictory();  // and nothing comes back.
    EXPECT_EQ(energy.EnergyNumber(), 2);
}

TEST_F(LevelProgressTest, PropsHaveToWaitWhateverThePlayersClockSays) {
    constants = R"("Max_Level_Limit": 100, "ItemCDTime": 500)";
    ReadTables();
    EXPECT_FALSE(Level().IsInItemCD());
    Open();
    // ItemCDTime is in milliseconds: the prop is still locked after 0.4 seconds and free after
    // 0.6. The wall clock jumps far back in between, which must neither lengthen nor shorten the
    // wait.
    Level().UseItemSuccess(2, 1);
    Clock::SetWallTime(1);
    Clock::Advance(0.4);
    EXPECT_TRUE(Level().IsInItemCD());
    Clock::Advance(0.2);
    EXPECT_FALSE(Level().IsInItemCD());
}

// A row that the table has lost to a fault: whoever stands there plays on where he was.
TEST_F(LevelProgressTest, AFaultyCountLosesNobody) {
    // Row 2 is left out because "x" is no number. Count 2 then falls back on the row before it, 5,
    // and count 3 still finds its own row, which it wouldn't if rows were taken by their position.
    sections["level_count"] = R"([{"levelCount": 1, "level_group": 5}, {"levelCount": 2, "level_group": "x"},
                                  {"levelCount": 3, "level_group": 6}])";
    ReadTables();
    Forgive(HasSubstr("level_count, row 2"));
    const auto& tables = M3ConfigManager::Instance();
    EXPECT_EQ(tables.GetLevelCountData(2)->level_group, 5);
    EXPECT_EQ(tables.GetLevelCountData(3)->level_group, 6);
}

// ---- Chests ----

TEST_F(LevelProgressTest, AChestWaitsForThoseWhoHaventLostItsLevel) {
    // The amounts are split at "#", one for each resource, and a comma makes a range: chest 8
    // brings 5 of 101 and 20 to 30 of 201. The fallback of chest 7 is the chest that comes once
    // its furniture is owned.
    home =
        R"("levelchest": [{"id": 7, "type": 1, "resourceID": "400101", "amount": "1", "fallback": 8, "chestRoom": 1},
                              {"id": 8, "type": 2, "resourceID": "101,201", "amount": "5#20,30"},
                              {"id": 9, "type": 1, "resourceID": "400102", "amount": "1", "chestRoom": 1}],
               "levelcount2chest": [{"levelCount": 1, "levelChestID": 8}, {"levelCount": 2, "levelChestID": 7},
                                    {"levelCount": 3, "levelChestID": 7}, {"levelCount": 4, "levelChestID": 9},
                                    {"levelCount": 5, "levelChestID": 8}, {"levelCount": 6}])";
    sections["level_config"] = R"([{"id": 11}, {"id": 12}, {"id": 13}, {"id": 14, "bannerTreasure": 1}])";
    ReadTables();
    Levels().Init();
    // Opens a play and gives the id of its chest, or 0 if there is none. An outcome has to follow
    // before the next count can come.
    const auto chest = [](bool retry = false) {
        Open(retry);
        return Level().CurLevelChest ? Level().CurLevelChest->id : 0;
    };
    EXPECT_EQ(chest(), 0) << "the very first play follows no win";
    Level().GameVictory();
    EXPECT_EQ(chest(), 7);
    Level().GameFailed();
    // The chest belongs to the first try after a win; the retry after a loss goes without it.
    EXPECT_EQ(chest(true), 0);
    Level().GameVictory();

    Saved().GainedDecoChest.Add(7);
    Saved().GainedDecoChest.Add(9);
    EXPECT_EQ(chest(), 8) << "furniture comes once";
    const auto rewards = Level().CurLevelChest->GenReward();
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0].id, 101);
    EXPECT_EQ(rewards[0].num.Num(), 5);
    EXPECT_THAT(rewards[1].num.Num(), testing::AllOf(testing::Ge(20), testing::Le(30)));
    Level().GameVictory();
    EXPECT_EQ(chest(), 0) << "a level with a treasure has no chest";
}

TEST_F(LevelProgressTest, PiecesOfFurnitureComeOnce) {
    home =
        R"("levelchest": [{"id": 7, "type": 3, "resourceID": "400101_red,400101_blue", "amount": "1#1", "fallback": 8,
                               "chestRoom": 1},
                              {"id": 8, "type": 2, "resourceID": "101", "amount": "5"}],
               "levelcount2chest": [{"levelCount": 1}, {"levelCount": 2, "levelChestID": 7}])";
    ReadTables();
    Levels().Init();
    Open();
    Level().GameVictory();
    auto& pieces = Manager().GetStorage<StorageMain>()->HomeData.GainedNodeItems;
    // One of the two pieces isn't enough to use the chest up. It comes again while blue is
    // missing, and only with both owned does the fallback take its place.
    for (const char* piece : {"400101_red", "400101_blue"}) {
        Open();
        EXPECT_EQ(Level().CurLevelChest->id, 7);
        pieces.Add(piece);
    }
    Open();
    EXPECT_EQ(Level().CurLevelChest->id, 8);
}

// Who hasn't cleared the corner yet would come home with a basket for the dog, and find nothing.
TEST_F(LevelProgressTest, FurnitureComesWhenItHasItsPlace) {
    // Chest 7 needs both its room and a node whose constraints are met. Buying 400103 opens the
    // place for 400104, but it doesn't help the last case, whose chest asks for room 2, which the
    // player hasn't unlocked.
    const struct {
        const char* chest;
        int before, after;  // The chest that waits before the place in front of it is furnished, and after.
    } cases[] = {{R"("type": 1, "resourceID": "400104", "chestRoom": 1)", 8, 7},
                 {R"("type": 3, "resourceID": "400104_red", "chestRoom": 1)", 8, 7},
                 {R"("type": 1, "resourceID": "400104", "chestRoom": 2)", 8, 8}};
    // One win brings the player to count 2, the one with a chest. The cases below only open plays
    // and never end them, so he stays there.
    Open();
    Level().GameVictory();
    for (const auto& [chest, before, after] : cases) {
        home = fmt::format(R"("levelchest": [{{"id": 7, {}, "amount": "1", "fallback": 8}},
                                             {{"id": 8, "type": 2, "resourceID": "101", "amount": "5"}}],
                              "levelcount2chest": [{{"levelCount": 1}}, {{"levelCount": 2, "levelChestID": 7}}])",
                           chest);
        ReadTables();
        Open();
        EXPECT_EQ(Level().CurLevelChest->id, before) << chest;
        RoomManager::Instance().GetRoom(1)->Data().BuyNode(400103);
        Open();
        EXPECT_EQ(Level().CurLevelChest->id, after) << chest;
        // Takes the furniture back, so that the next case begins with an empty room.
        RoomManager::Instance().GetRoom(1)->Data().Reset();
    }
}

TEST_F(LevelProgressTest, AChestWhoseAmountsDontFitIsEmpty) {
    LevelChestData chest;
    chest.Init({.id = 5, .resourceID = "101,201", .amount = "5"});
    EXPECT_TRUE(chest.resources.empty());
    EXPECT_EQ(Errors(), "level chest 5 has mismatch resourcID and amount");
    // A resource that is no number is kept as text in sid.
    chest.Init({.resourceID = "sofa_blue", .amount = "1"});
    EXPECT_EQ(chest.resources.at(0).sid, "sofa_blue");

    // The table leaves out what the chest couldn't read.
    for (const char* amount : {"2O#1", "1,2,3#1", "#1", "5"}) {
        // A letter O among the digits, a range of three numbers, a missing first amount, and one
        // amount for two resources: each makes the table drop the row with a message about amount.
        home = fmt::format(R"("levelchest": [{{"id": 5, "resourceID": "101,201", "amount": "{}"}}])", amount);
        ReadTables();
        Forgive(HasSubstr("levelchest, row 1 (id 5): amount: "));
    }
}

// ---- What a win pays ----

// The purse has it when the call returns: whoever closes the game on the first picture of his victory keeps
// it.
TEST_F(LevelProgressTest, AWinPaysInItsOwnCallAndOnce) {
    SceneObject::Make("Scenes").Add<SceneFsm>();
    constants = R"("Max_Level_Limit": 100, "Level_Coin": 50)";
    home = R"("levelchest": [{"id": 8, "type": 2, "resourceID": "101,201", "amount": "5#20,30"},
                              {"id": 9, "type": 1, "resourceID": "400101,400102", "amount": "1#1", "chestRoom": 1}],
               "levelcount2chest": [{"levelCount": 1}, {"levelCount": 2, "levelChestID": 8},
                                    {"levelCount": 3, "levelChestID": 9}, {"levelCount": 4}])";
    ReadTables();
    const auto owned = [](ResourceId id) { return UserData::Instance().GetRes(id); };
    Open();
    Level().GameVictory();
    EXPECT_EQ(owned(ResourceId::Coin), 50);

    Open();
    Level().GameVictory();
    ASSERT_EQ(Level().Winnings().Chest().size(), 2u);
    // Two wins at 50 coins each, and whatever the range from 20 to 30 gave this time. The drawn
    // number is read from the winnings, so that the purse can be compared exactly.
    const int coins = 100 + Level().Winnings().Chest()[1].num.Num();
    EXPECT_THAT(coins, testing::AllOf(testing::Ge(120), testing::Le(130)));
    EXPECT_EQ(owned(ResourceId::Coin), coins);
    EXPECT_EQ(owned(ResourceId::Diamond), 5);

    Open();
    Level().GameVictory();
    EXPECT_TRUE(Saved().GainedDecoChest.Contains(9));
    // Furniture has no number to show, so the text is empty even with a sign asked for.
    EXPECT_EQ(Level().Winnings().Chest()[1].NumString("×"), "");

    // A later request to give the coins of a play that has already paid adds nothing, and neither
    // does one after a loss. The sum below therefore grows only by the 50 of the third win.
    Level().Winnings().GiveCoins(Level().LevelResult().GainCoin);
    Open();
    Level().GameFailed();
    Level().Winnings().GiveCoins(Level().LevelResult().GainCoin);
    EXPECT_EQ(owned(ResourceId::Coin), coins + 50);
    EXPECT_TRUE(Level().Winnings().Chest().empty());
}

TEST_F(LevelProgressTest, AnEventPaysAsManyCoinsAsAnyOtherLevel) {
    constants = R"("Max_Level_Limit": 100, "Level_Coin": 50)";
    ReadTables();
    Level().LevelActivityType = ActivityType::SummerBeach;
    Open();
    Level().GameVictory();
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Coin), 50);
    // The fixture holds no Global for LevelDataModel, so the test puts the type back itself.
    Level().LevelActivityType = ActivityType::ActivityNone;
}

// ---- Level rush ----

// What the end of each phase brings is his with one look, however many have passed since the last one.
TEST_F(LevelProgressTest, ARushPaysEachPhaseOnce) {
    // The tail of a row, with its closing brace, shared by both rows. The phases end at 2, 3, 5
    // and 6 wins in all, and each bonus is a resource and its amount.
    const std::string rush = R"("count1": 2, "count2": 1, "count3": 2, "count4": 1, "bonus1": "201,50",
                                "bonus2": "3,1", "bonus3": "101,4", "bonus4": "201,70"})";
    sections["levelrush"] =
        R"([{"levelActive": 1, )" + rush + R"(, {"levelActive": 2, "isActive": 1, )" + rush + "]";
    ReadTables();
    const auto owned = [] {
        const auto count = [](ResourceId id) { return UserData::Instance().GetRes(id); };
        return std::vector{count(ResourceId::Coin), count(ResourceId::RESOURCE_ITEM_REFRESH_ID),
                           count(ResourceId::Diamond)};
    };
    // All three begin at zero, so the sums below consist of nothing but bonuses; the default
    // constants name no Level_Coin.
    for (const ResourceId id : {ResourceId::Coin, ResourceId::RESOURCE_ITEM_REFRESH_ID, ResourceId::Diamond})
        UserData::Instance().SetRes(id, 0);

    Play("W");
    EXPECT_FALSE(Levels().ShowLevelRush());
    Play("W");
    EXPECT_TRUE(Levels().ShouldShowLevelRush());
    EXPECT_TRUE(Levels().ShowLevelRush()->rewards.empty());
    EXPECT_THAT(owned(), ElementsAre(0, 0, 0));
    Play("WW");
    const auto news = Levels().ShowLevelRush();
    // The second win already counts as 1, so two more make 3. That ends the phases at 2 and at 3,
    // and one look pays both bonuses.
    EXPECT_THAT((std::vector{news->from, news->to, int(news->rewards.size())}), ElementsAre(1, 3, 2));
    EXPECT_THAT(owned(), ElementsAre(50, 1, 0));
    EXPECT_FALSE(Levels().ShouldShowLevelRush());
    EXPECT_TRUE(Levels().ShowLevelRush()->rewards.empty()) << "a second look";

    Play("WWWWW");
    // Five more wins would make 8, but the progress stops at 6, the end of the last phase, until
    // ShowLevelRush has been called.
    EXPECT_EQ(Levels().CurLevelRushProgress(), 6) << "it waits until the player has seen it";
    EXPECT_EQ(Levels().ShowLevelRush()->rewards.size(), 2u);
    EXPECT_THAT(owned(), ElementsAre(120, 1, 4));
    EXPECT_FALSE(Levels().ShowLevelRush()) << "it is over";
    Play("W");
    EXPECT_EQ(Levels().CurLevelRushProgress(), 1) << "the tenth win begins the next one";

    sections["levelrush"] = "[]";
    ReadTables();
    EXPECT_FALSE(Levels().ShowLevelRush());
    EXPECT_FALSE(Levels().HasRunningLevelRush()) << "a rush that the table has lost is over";
    Forgive(HasSubstr("Can't find LevelRush Data for 2"));
}

}  // namespace
