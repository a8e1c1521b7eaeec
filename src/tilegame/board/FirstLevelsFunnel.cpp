/*
 * Turns a new player's progress into funnel events, by a table with one row for each of the first
 * fifteen levels. Entered and Cleared both find their row through Of, which gives null for a level
 * outside the table, so later levels send nothing. Send then drops a 0, the mark for a step that a
 * level doesn't report. Nothing is remembered between calls: the caller brings the level and its
 * count of triples each time.
 */
#include "tilegame/board/FirstLevelsFunnel.h"

#include "network/MirelBI.h"

namespace FirstLevelsFunnel {

namespace {

using enum BiEventRovanti::GameEventType;

// What is told of one level: when it is opened, and at these triples. 0: nothing.
struct Steps {
    int enter, first, tenth = 0, twentieth = 0;
};
// A row's place is its level: level 7 reads index 6, so a row put in or left out would shift all
// the levels after it.
constexpr Steps steps[] = {
    {GAME_EVENT_GUIDE_LEVEL1_ENTER, GAME_EVENT_GUIDE_LEVEL1_FIRSTMOVE},
    {GAME_EVENT_GUIDE_LEVEL2_ENTER, 0},
    {GAME_EVENT_GUIDE_LEVEL3_ENTER, GAME_EVENT_GUIDE_LEVEL3_REMOVE_1, GAME_EVENT_GUIDE_LEVEL3_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL4_ENTER, GAME_EVENT_GUIDE_LEVEL4_REMOVE_1, GAME_EVENT_GUIDE_LEVEL4_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL5_ENTER, GAME_EVENT_GUIDE_LEVEL5_REMOVE_1, GAME_EVENT_GUIDE_LEVEL5_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL6_ENTER, GAME_EVENT_GUIDE_LEVEL6_REMOVE_1, GAME_EVENT_GUIDE_LEVEL6_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL7_ENTER, GAME_EVENT_GUIDE_LEVEL7_REMOVE_1, GAME_EVENT_GUIDE_LEVEL7_REMOVE_10,
     GAME_EVENT_GUIDE_LEVEL7_REMOVE_20},
    {GAME_EVENT_GUIDE_LEVEL8_ENTER, 0},
    {GAME_EVENT_GUIDE_LEVEL9_ENTER, GAME_EVENT_GUIDE_LEVEL9_REMOVE_1, GAME_EVENT_GUIDE_LEVEL9_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL10_ENTER, GAME_EVENT_GUIDE_LEVEL10_REMOVE_1, GAME_EVENT_GUIDE_LEVEL10_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL11_ENTER, GAME_EVENT_GUIDE_LEVEL11_REMOVE_1, GAME_EVENT_GUIDE_LEVEL11_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL12_ENTER, GAME_EVENT_GUIDE_LEVEL12_REMOVE_1, GAME_EVENT_GUIDE_LEVEL12_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL13_ENTER, GAME_EVENT_GUIDE_LEVEL13_REMOVE_1, GAME_EVENT_GUIDE_LEVEL13_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL14_ENTER, GAME_EVENT_GUIDE_LEVEL14_REMOVE_1, GAME_EVENT_GUIDE_LEVEL14_REMOVE_10},
    {GAME_EVENT_GUIDE_LEVEL15_ENTER, GAME_EVENT_GUIDE_LEVEL15_REMOVE_1, GAME_EVENT_GUIDE_LEVEL15_REMOVE_10,
     GAME_EVENT_GUIDE_LEVEL15_REMOVE_20},
};

const Steps* Of(int levelCount) {
    return levelCount >= 1 && levelCount <= int(std::size(steps)) ? &steps[levelCount - 1] : nullptr;
}

void Send(int step) {
    if (step) MirelBI::SendFunnelGameEvent(BiEventRovanti::GameEventType(step));
}

}  // namespace

void Entered(int levelCount) {
    if (const Steps* level = Of(levelCount)) Send(level->enter);
}

// The counts must match exactly, so a caller has to report every triple: a jump from 9 to 11 would
// lose the tenth. The second triple of level 1 stands apart because Steps has no column for it.
void Cleared(int levelCount, int triples) {
    const Steps* level = Of(levelCount);
    if (!level) return;
    Send(level->first);
    if (levelCount == 1 && triples == 2) Send(GAME_EVENT_GUIDE_LEVEL1_REMOVE_2);
    if (triples == 10) Send(level->tenth);
    if (triples == 20) Send(level->twentieth);
}

}  // namespace FirstLevelsFunnel
