/*
 * Turns table rows into the lines that the game uses, and checks the table. A row has one text for
 * its trigger and one for its finish action; the type beside it decides how each is read and which
 * field it fills.
 */
#include "deco/story/formats/StoryTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/ConstDefine.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::StoryDataConfigPath, StoryTable);
// The old table has the same form, so it is checked by the same rules.
const TableRegistration registerOldStory{StoryTable::OldPath(), &Tables::Faults<StoryTable>};

// Only the field that belongs to the type is filled; the others keep 0 or an empty list. For the
// remaining types the text isn't read at all.
StoryDataConfig::TriggerData ReadTrigger(const StoryDataJson& row) {
    constexpr const char* column = "triggerParam";
    switch (StoryTriggerType(row.triggerType)) {
        case StoryTriggerType::CloseCompareNewNOld:
        case StoryTriggerType::EnterRoom:
            return {.RoomResID = ReadColumn(column, row.triggerParam, ReadNumber)};
        case StoryTriggerType::CompleteTileLevel:
            return {.LevelID = ReadColumn(column, row.triggerParam, ReadNumber)};
        case StoryTriggerType::RoomNode:
            // Several places are parted by commas: "4,7" becomes 4 and 7.
            return {.RoomNodeID = ReadColumn(column, row.triggerParam, ReadNumbers, ',')};
        default:
            return {};
    }
}

StoryDataConfig::FinishActionData ReadFinishAction(const StoryDataJson& row) {
    switch (StoryFinishActionType(row.stepFinishActionType)) {
        case StoryFinishActionType::OpenActivityWindow:
            // Taken as it stands, even if empty; StorySubSystem logs an error for an empty name
            // when the scene ends.
            return {.window_name = row.stepFinishActionParam};
        case StoryFinishActionType::PopUpBluePrint:
            return {.next_story = ReadColumn("stepFinishActionParam", row.stepFinishActionParam, ReadNumber)};
        default:
            return {};
    }
}

}  // namespace

// The types are plain casts, so an unknown number isn't refused here: as a trigger it matches
// nothing, and as a finish action it ends in an error log. Parameters are stricter, and one that
// can't be read throws from here.
StoryDataConfig::StoryDataConfig(const StoryDataJson& row)
    : id(row.id),
      next_id(row.next_id),
      triggerType(StoryTriggerType(row.triggerType)),
      triggerData(ReadTrigger(row)),
      npc_id(row.npc_id),
      emotion_id(row.emotion_id),
      opposite_npc(row.opposite_npc),
      opposite_emotion_id(row.opposite_emotion_id),
      position(row.position),
      dialogueBox(row.dialogueBox),
      can_skip(row.skip),
      text_key(row.en),
      finishActionType(StoryFinishActionType(row.stepFinishActionType)),
      finishActionParam(ReadFinishAction(row)),
      storyGroup(row.storyGroup),
      storyRoomRes(row.storyRoomRes),
      storyRoom(row.storyRoom) {}

std::string StoryTable::OldPath() { return std::string(PathManager::StoryDataConfigPath) + "_old"; }

// A scene without an end would keep the player in it.
void StoryTable::Check(TableCheck& check) {
    // Each row is built only to see whether that throws; the result is dropped.
    check.Rows(story, [](const StoryDataJson& row) { StoryDataConfig{row}; });
    check.OneOfEach(story);
    check.OneOfEach(npc, &StoryNpcDataJson::npcid);
    check.LeadOn(story, "next_id", &StoryDataJson::next_id);
    // These people are looked for by their fixed ids. A table with no people at all passes.
    for (const int person : {ConstDefine::HostNpcID, ConstDefine::NeighbourNpcID, ConstDefine::LadyNpcID})
        check.ExpectOfMakers(npc.empty() || std::ranges::count(npc, person, &StoryNpcDataJson::npcid),
                             "npc: there is no person {}, and windows would be empty", person);
}
