#include "deco/guide/formats/GuideTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::GuideDataConfigPath, GuideTable);
const TableRegistration registerOldGuide{GuideTable::OldPath(), &Tables::Faults<GuideTable>};

// What a trigger's parameter says, in the order in which the arguments come.
std::vector<int> ExpectedBy(const GuideStepJson& step) {
    switch (step.TriggerType()) {
        case GuideTriggerType::None:
            return {};
        case GuideTriggerType::ComplexWriteInCode:
        case GuideTriggerType::Activity:
            return {step.id};
        default:
            return ReadColumn("triggerParam", step.triggerParam,
                              [](const std::string& text) { return ReadNumbers(text, '#'); });
    }
}

}  // namespace

bool GuideStepJson::IsTriggeredBy(const std::vector<int>& arguments) const {
    return ExpectedBy(*this) == arguments;
}

std::string GuideTable::OldPath() { return std::string(PathManager::GuideDataConfigPath) + "_old"; }

static void CheckStep(TableCheck& check, const GuideStepJson& row) {
    if (!check.Expect(row.trigger >= 0 && row.trigger <= int(GuideTriggerType::Activity),
                      "trigger: there is no such kind"))
        return;
    const std::size_t expected = row.TriggerType() == GuideTriggerType::None         ? 0
                                 : row.TriggerType() == GuideTriggerType::UnlockRoom ? 2
                                                                                     : 1;
    check.Expect(ExpectedBy(row).size() == expected, "triggerParam: so many numbers aren't expected");
    check.Expect(row.actionParam3.empty() || row.hasMask,
                 "actionParam3: without a mask, any tap anywhere would do that");
    const auto needsTwo = [&](bool isNeeded, const char* column, const std::vector<int>& numbers) {
        check.Expect(!isNeeded || numbers.size() == 2, "{}: two numbers are expected", column);
    };
    const bool isRectangle = row.hasMask && row.useRectMask == 1;
    needsTwo(isRectangle, "rectMaskLen", row.rectMaskLen);
    needsTwo(isRectangle, "rectMaskGradient", row.rectMaskGradient);
    needsTwo(row.hasArrow && row.ActionType() == GuideActionType::Drag, "dragOffset", row.dragOffset);
    needsTwo(!row.dialogKey.empty(), "dialogPos", row.dialogPos);
}

// A lesson that names something in vain would end before anybody has seen it.
static void CheckTarget(TableCheck& check, const GuideStepJson& row) {
    const std::string& window = row.actionParam1;
    if (window.empty()) return;
    if (!check.Expect(check.ThereIs("window", window), "actionParam1: there is no window \"{}\"", window))
        return;
    if (row.PointsIntoScene())
        check.Expect(check.ThereIs("node", "Scenes/TileGameScene:" + row.objectCamera),
                     "objectCamera: there is no \"{}\"", row.objectCamera);
    else
        check.Expect(check.ThereIs("node", window + ":" + row.actionParam2), "actionParam2: {} has no \"{}\"",
                     window, row.actionParam2);
    check.Expect(row.actionParam3.empty() || check.ThereIs("method", window + ":" + row.actionParam3),
                 "actionParam3: {} can't \"{}\"", window, row.actionParam3);
    check.Expect(
        row.actionParam3 != "SimulateButtonClick" || check.ThereIs("node", window + ":" + row.actionParam4),
        "actionParam4: {} has no \"{}\"", window, row.actionParam4);
    const bool isRectangle = row.useRectMask == 1;
    const auto isOpen = [](int length) { return length > 0; };
    const bool hasHole = isRectangle ? std::ranges::all_of(row.rectMaskLen, isOpen) : row.holeRadius > 0;
    check.Expect(!row.hasMask || hasHole, "{}: the dark sheet would have no hole to tap",
                 isRectangle ? "rectMaskLen" : "holeRadius");
}

void GuideTable::Check(TableCheck& check) {
    check.Rows(step, [&](const GuideStepJson& row) { CheckStep(check, row); });
    check.OneOfEach(step, &GuideStepJson::id);
    if (!check.IsForMakers()) return;

    check.Within(step, {{"npcType", 0, 2, "nobody like that speaks"}});
    check.LeadOn(step, "nextId", &GuideStepJson::nextId);
    check.Rows(step, [&](const GuideStepJson& row) {
        CheckTarget(check, row);
        check.Expect(row.nextId <= 0 || FindRow(step, row.nextId), "nextId: there is no step {}", row.nextId);
        for (const int other : row.addtionalFinishTrigger)
            check.Expect(FindRow(step, other), "addtionalFinishTrigger: there is no step {}", other);
        // The tiles of the level that the lesson begins with.
        if (row.TriggerType() != GuideTriggerType::LevelID) return;
        const GuideStepJson* next = &row;
        for (std::size_t steps = 0; next && steps < step.size();
             ++steps, next = FindRow(step, next->nextId)) {
            const std::string tile = next->actionParam2.substr(next->actionParam2.rfind('/') + 1);
            check.Expect(!next->PointsIntoScene() || check.ThereIs("tile", row.triggerParam + "/" + tile),
                         "step {} points to tile {}, which level {} lacks", next->id, tile, row.triggerParam);
        }
    });
}
