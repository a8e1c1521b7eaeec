/*
 * Registers both step tables, matches reported triggers against their rows, and checks the rows.
 * ExpectedBy turns a row into the numbers it waits for; IsTriggeredBy compares them with the
 * reported ones, and the checks count them and look them up. The form of the rows is checked each
 * time, but what they refer to only if IsForMakers holds.
 */
#include "deco/guide/formats/GuideTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::GuideDataConfigPath, GuideTable);
// The old table has the same row type and goes through the same checks under its own path.
const TableRegistration registerOldGuide{GuideTable::OldPath(), &Tables::Faults<GuideTable>};

// What a trigger's parameter says, in the order in which the arguments come.
std::vector<int> ExpectedBy(const GuideStepJson& step) {
    switch (step.TriggerType()) {
        case GuideTriggerType::None:
            return {};
        case GuideTriggerType::ComplexWriteInCode:
        case GuideTriggerType::Activity:
            // Such a lesson is asked for by its own id, so triggerParam isn't read.
            return {step.id};
        default:
            // "3#4" becomes {3, 4}.
            return ReadColumn("triggerParam", step.triggerParam, ReadNumbers, '#');
    }
}

}  // namespace

bool GuideStepJson::IsTriggeredBy(const std::vector<int>& arguments) const {
    // Number and order both count: {3, 4} isn't met by {4, 3} or by {3}. A step without a trigger
    // would match an empty list, but Init keeps those out of the waiting lists.
    return ExpectedBy(*this) == arguments;
}

std::string GuideTable::OldPath() { return std::string(PathManager::GuideDataConfigPath) + "_old"; }

static void CheckStep(TableCheck& check, const GuideStepJson& row) {
    const std::size_t expected = row.TriggerType() == GuideTriggerType::None         ? 0
                                 : row.TriggerType() == GuideTriggerType::UnlockRoom ? 2
                                                                                     : 1;
    check.Expect(ExpectedBy(row).size() == expected, "triggerParam: so many numbers aren't expected");
    // Without a mask GuideTouchAnywhere takes the tap, and it reports every one as inside.
    check.Expect(row.actionParam3.empty() || row.hasMask, "actionParam3: without a mask any tap does that");
    // These columns are read by index when the step is shown, so they matter only where the step
    // uses them.
    const auto needsTwo = [&](bool isNeeded, const char* column, const std::vector<int>& numbers) {
        check.Expect(!isNeeded || numbers.size() == 2, "{}: two numbers are expected", column);
    };
    const bool isRectangle = row.hasMask && row.useRectMask == 1;
    needsTwo(isRectangle, "rectMaskLen", row.rectMaskLen);
    needsTwo(isRectangle, "rectMaskGradient", row.rectMaskGradient);
    needsTwo(row.hasArrow && row.ActionType() == GuideActionType::Drag, "dragOffset", row.dragOffset);
    needsTwo(!row.dialogKey.empty(), "dialogPos", row.dialogPos);
}

// A lesson that waits for what doesn't exist would never come.
static void CheckTrigger(TableCheck& check, const GuideStepJson& row) {
    const auto expect = [&](const char* kind) {
        for (const int number : ExpectedBy(row)) check.ExpectThere("triggerParam", kind, number);
    };
    switch (row.TriggerType()) {
        case GuideTriggerType::Story:
            return expect("scene");
        case GuideTriggerType::LevelID:
        case GuideTriggerType::LevelSuc:
            return expect("level");
        case GuideTriggerType::UnlockRoom:
            return expect("room");
        case GuideTriggerType::UnlockBoost:
            return expect("resource");
        default:
            return;
    }
}

// A lesson that names something in vain would end before anybody has seen it.
static void CheckTarget(TableCheck& check, const GuideStepJson& row) {
    const std::string& window = row.actionParam1;
    // Such a step points at the middle of the screen, so there is nothing to look up.
    if (window.empty()) return;
    if (!check.ExpectThere("actionParam1", "window", window)) return;
    // For an object in the scene only the camera is looked up here; the tiles of level lessons
    // follow in GuideTable::Check.
    if (row.PointsIntoScene())
        check.ExpectThere("objectCamera", "node", "Scenes/TileGameScene:" + row.objectCamera);
    else
        check.ExpectThere("actionParam2", "node", window + ":" + row.actionParam2);
    if (!row.actionParam3.empty())
        check.ExpectThere("actionParam3", "method", window + ":" + row.actionParam3);
    if (row.actionParam3 == "SimulateButtonClick")
        check.ExpectThere("actionParam4", "node", window + ":" + row.actionParam4);
    const bool isRectangle = row.useRectMask == 1;
    // Compared with half sizes, as the mask uses them: 40 passes and gives a hole 80 across, 39
    // doesn't.
    constexpr int finger = 40;
    const auto isWide = [](float length) { return length >= finger; };
    // Both sides of a rectangle must be wide enough. An empty list would pass here, but CheckStep
    // reports it.
    const bool hasHole = isRectangle ? std::ranges::all_of(row.rectMaskLen, isWide) : isWide(row.holeRadius);
    check.Expect(!row.hasMask || hasHole, "{}: below {} a finger would miss the hole in the dark sheet",
                 isRectangle ? "rectMaskLen" : "holeRadius", finger);
}

void GuideTable::Check(TableCheck& check) {
    // The number is cast to the enum unchecked, so it has to lie between 0 and 8.
    check.NeedsWithin(step, {{"trigger", 0, int(GuideTriggerType::Activity), "there is no such kind"}});
    check.Rows(step, [&](const GuideStepJson& row) { CheckStep(check, row); });
    check.OneOfEach(step);
    if (!check.IsForMakers()) return;

    check.Within(step, {{"npcType", 0, 2, "nobody like that speaks"}});
    check.LeadOn(step, "nextId", &GuideStepJson::nextId);
    check.Rows(step, [&](const GuideStepJson& row) {
        CheckTrigger(check, row);
        CheckTarget(check, row);
        // 0 or less ends the lesson and isn't looked up.
        if (row.nextId > 0) check.ExpectRow("nextId", step, row.nextId);
        check.ExpectRows("addtionalFinishTrigger", step, row.addtionalFinishTrigger);
        // The tiles of the level that the lesson begins with.
        if (row.TriggerType() != GuideTriggerType::LevelID) return;
        const GuideStepJson* next = &row;
        // Follows the lesson from step to step. The counter stops a chain that leads back into
        // itself, such as 1, 2, 1, after as many rounds as the table has rows.
        for (std::size_t steps = 0; next && steps < step.size();
             ++steps, next = FindRow(step, next->nextId)) {
            // "%GameObject/Board/Tile5" gives "Tile5". Without a slash rfind returns npos, which
            // plus 1 is 0, so the whole text is taken.
            const std::string tile = next->actionParam2.substr(next->actionParam2.rfind('/') + 1);
            if (next->PointsIntoScene())
                check.ExpectThere(fmt::format("actionParam2 of step {}", next->id), "tile",
                                  row.triggerParam + "/" + tile);
        }
    });
}
