#pragma once

#include <string>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"

class TableCheck;

// What sets off a scene.
enum class StoryTriggerType {
    None,                 // Nothing: the line follows another one.
    DefaultOpen,          // Whoever asks for it first.
    RoomNode,             // These places are furnished; one of them just now.
    CloseNameUI,          // The player has given his name,
    CompleteTileLevel,    // comes home from this level,
    CloseBluePrintUI,     // has looked at the blueprint that leads to this scene,
    CloseCompareNewNOld,  // has seen this room grow once more from its beginnings,
    EnterRoom,            // or is in this room.
    Manual                // Somebody asks for this very scene.
};

// What follows a scene.
enum class StoryFinishActionType {
    None,  // The guide, or whatever the one who has begun the scene wants.
    PopUpNameUI,
    PopUpBluePrint,
    CompareOldNNew,  // The room grows once more from its beginnings.
    UnlockNewRoom,   // The list of rooms, at the one that this room opens.
    OpenActivityWindow
};

// A line of a scene, as the table holds it.
struct StoryDataJson {
    int id = 0;
    int next_id = 0;
    int triggerType = 0;
    std::string triggerParam;
    int npc_id = 0;
    std::string emotion_id;
    int position = 0;
    int opposite_npc = 0;
    std::string opposite_emotion_id;
    int dialogueBox = 0;
    bool skip = false;
    OrNone<TextKey> en;
    int stepFinishActionType = 0;
    std::string stepFinishActionParam;
    int storyGroup = 0;
    int storyRoomRes = 0;
    int storyRoom = 0;
    FIELDS(StoryDataJson, id, next_id, triggerType, triggerParam, npc_id, emotion_id, position, opposite_npc,
           opposite_emotion_id, dialogueBox, skip, en, stepFinishActionType, stepFinishActionParam,
           storyGroup, storyRoomRes, storyRoom)
};

// Somebody who speaks in scenes, and stands in windows.
struct StoryNpcDataJson {
    int npcid = 0;
    int gender = 0;                                          // 1: the first kind of name plate.
    PackName<"template", "Prefabs/StorySpine/"> spine_name;  // The figure.
    TextKey nameKey;
    FIELDS(StoryNpcDataJson, npcid, gender, spine_name, nameKey)
};

// A line of a scene, as the game uses it: who says what, and with which face. The first line knows what sets
// the scene off, the last one what follows.
struct StoryDataConfig {
    struct TriggerData {
        std::vector<int> RoomNodeID;
        int LevelID = 0;
        int RoomResID = 0;
    };
    struct FinishActionData {
        int next_story = 0;  // The scene after the blueprint.
        std::string window_name;
    };

    int id = 0;
    int next_id = 0;  // 0 or less: it is the last one.
    StoryTriggerType triggerType = StoryTriggerType::None;
    TriggerData triggerData;
    int npc_id = 0;
    std::string emotion_id;
    int opposite_npc = 0;  // Who listens on the other side, and how; 0 or less: it stays as it is there.
    std::string opposite_emotion_id;
    int position = 0;     // 0: on the left.
    int dialogueBox = 0;  // 1: said; others: thought.
    bool can_skip = false;
    std::string text_key;
    StoryFinishActionType finishActionType = StoryFinishActionType::None;
    FinishActionData finishActionParam;
    int storyGroup = 0;  // From 1 on: of these scenes only one is told.
    int storyRoomRes = 0;
    int storyRoom = 0;

    StoryDataConfig() = default;
    // Throws std::invalid_argument for a parameter that can't be read.
    explicit StoryDataConfig(const StoryDataJson& row);
};

// "Configs/Home/storydata", and "storydata_old" for players who still have the old rooms.
struct StoryTable {
    std::vector<StoryDataJson> story;
    std::vector<StoryNpcDataJson> npc;
    FIELDS(StoryTable, story, npc)

    static std::string OldPath();
    void Check(TableCheck& check);
};
