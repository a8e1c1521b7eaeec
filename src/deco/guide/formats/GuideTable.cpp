#include "deco/guide/formats/GuideTable.h"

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

std::string GuideStepJson::Fault() const {
    if (trigger < 0 || trigger > int(GuideTriggerType::Activity)) return "trigger: there is no such kind";
    const std::size_t expected = TriggerType() == GuideTriggerType::None         ? 0
                                 : TriggerType() == GuideTriggerType::UnlockRoom ? 2
                                                                                 : 1;
    if (const std::string fault = FaultOf([&] { ExpectedBy(*this); }); !fault.empty()) return fault;
    if (ExpectedBy(*this).size() != expected) return "triggerParam: so many numbers aren't expected";
    if (!actionParam3.empty() && !hasMask)
        return "actionParam3: without a mask, any tap anywhere would do that";
    const auto lacks = [](bool isNeeded, const std::vector<int>& numbers) {
        return isNeeded && numbers.size() != 2;
    };
    if (lacks(hasMask && useRectMask == 1, rectMaskLen)) return "rectMaskLen: two numbers are expected";
    if (lacks(hasMask && useRectMask == 1, rectMaskGradient))
        return "rectMaskGradient: two numbers are expected";
    if (lacks(hasArrow && ActionType() == GuideActionType::Drag, dragOffset))
        return "dragOffset: two numbers are expected";
    if (lacks(!dialogKey.empty(), dialogPos)) return "dialogPos: two numbers are expected";
    return {};
}

std::string GuideTable::OldPath() { return std::string(PathManager::GuideDataConfigPath) + "_old"; }

void GuideTable::Check(TableCheck& check) {
    check.Rows(step, [](const GuideStepJson& row) { return row.Fault(); });
    check.OneOfEach(step, &GuideStepJson::id);
}
