/*
 * Keeps the tuning values in use: the table's row, with a group's document laid over it.
 * InitConfig starts from the stored row each time, so nothing of an earlier group lingers, and
 * reads the document only after CheckTable has passed all of it. A refused document therefore
 * leaves the plain table in force.
 */
#include "config/tables/GlobalDataModule.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <set>

#include "config/tables/formats/TableReader.h"
#include "engine/data/Json.h"
#include "util/DebugUtil.h"

namespace {

// What may differ between players. Two of them compare on one sofa, and nobody outside can give away coins.
const std::set<std::string> changeable = {"InGameHint1Time", "MoveSpeed", "AlignSpeed", "LayerAppearDuration",
                                          "LayerAppearDelay"};

constexpr std::chrono::milliseconds timeInGroup = std::chrono::days(14);

}  // namespace

std::string GlobalDataModule::CheckTable(const std::string& jsonData) {
    try {
        for (const auto& [column, value] : Json::Read<std::map<std::string, double>>(jsonData)) {
            if (!changeable.contains(column)) return column + ": is the same for everybody";
            // The result is used without a test for the end, so each name in `changeable` needs an
            // entry in SensibleValues.
            const auto& limits =
                *std::ranges::find(GlobalDataJson::SensibleValues(), column, &Limits::column);
            // The limits themselves are allowed: a MoveSpeed of 50 passes, 49 doesn't.
            if (!(value >= limits.smallest && value <= limits.largest))
                return column + ": is outside its limits";
        }
        return {};
    } catch (const JsonError& error) {
        return error.what();
    }
}

void GlobalDataModule::InitConfig(const ConfigMetaData* metaData, const std::string& jsonData) {
    values_ = table_;
    metaData_.reset();
    if (!metaData) return;
    if (const std::string fault = CheckTable(jsonData); !fault.empty()) {
        if (refused_ != jsonData) DebugUtil::LogWarning("{0} {1}: {2}", Guid(), metaData->Text(), fault);
        refused_ = jsonData;
        return;
    }
    Json::Read(jsonData, &values_, TypeOf<GlobalDataJson>());
    metaData_ = *metaData;
    ProcessCache(CacheOperate::UseCache, timeInGroup.count());
}
