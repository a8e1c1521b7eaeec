#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"

class TableCheck;

// What can begin a lesson, and what whoever reports it tells besides.
enum class GuideTriggerType {
    None,                // Nothing: the step follows another one.
    Story,               // A scene has ended. Its number.
    LevelID,             // A level begins. Its number.
    UnlockRoom,          // The list of rooms shows another room: the one that the player is in, and that one.
    UnlockBoost,         // A prop is new in this level. Its number.
    BuyRoomNode,         // A place was bought. Its number.
    LevelSuc,            // The windows after a win have closed. The level's number.
    ComplexWriteInCode,  // The lesson itself is asked for, by its number.
    Activity             // The same, by events.
};

enum class GuideActionType { NoRequire, Tap, Drag };

// A step of a lesson: where the hand points, what is said, and what a tap there does.
struct GuideStepJson {
    int id = 0;
    int nextId = 0;  // 0 or less: the lesson ends.
    int trigger = 0;
    std::string triggerParam;
    float delayStartTime = 0;
    int actionType = 0;
    std::string actionParam1;  // The window, by the name of its class without "Controller".
    std::string actionParam2;  // What it shows: a child of the window, or "%GameObject/" and an object,
    std::string objectCamera;  // which this camera sees.
    std::string actionParam3;  // What the window does at a tap there; empty: any tap ends the step.
    std::string actionParam4;  // The text that goes with it.
    bool hasArrow = false;
    bool hasMask = false;
    float holeRadius = 0;
    int holeGradient = 0;
    int useRectMask = 0;
    std::vector<int> rectMaskLen;  // Half its width, half its height.
    std::vector<int> rectMaskGradient;
    int offsetX = 0, offsetY = 0;  // Of the hand.
    std::vector<int> dragOffset;
    int rotation = 0;
    int flip = 0;
    std::vector<int> dialogPos;
    OrNone<TextKey> dialogKey;
    int npcType = 0;
    bool showNext = false;
    std::vector<int> addtionalFinishTrigger;  // Lessons that are learned along with this one.
    FIELDS(GuideStepJson, id, nextId, trigger, triggerParam, delayStartTime, actionType, actionParam1,
           actionParam2, objectCamera, actionParam3, actionParam4, hasArrow, hasMask, holeRadius,
           holeGradient, useRectMask, rectMaskLen, rectMaskGradient, offsetX, offsetY, dragOffset, rotation,
           flip, dialogPos, dialogKey, npcType, showNext, addtionalFinishTrigger)

    static constexpr std::string_view SceneFindKey = "%GameObject/";
    bool PointsIntoScene() const { return actionParam2.starts_with(SceneFindKey); }

    GuideTriggerType TriggerType() const { return GuideTriggerType(trigger); }
    GuideActionType ActionType() const { return GuideActionType(actionType); }
    // Whether the lesson begins with what has been told about its trigger.
    bool IsTriggeredBy(const std::vector<int>& arguments) const;
};

// "Configs/Home/guidedata", and "guidedata_old" for players who still have the old rooms.
struct GuideTable {
    std::vector<GuideStepJson> step;
    FIELDS(GuideTable, step)

    static std::string OldPath();
    void Check(TableCheck& check);
};
