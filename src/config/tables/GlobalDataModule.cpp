#include "config/tables/GlobalDataModule.h"

#include <chrono>
#include <map>

#include "engine/data/Json.h"
#include "util/DebugUtil.h"

namespace {

// What may differ between players, and how far. Two of them compare on one sofa, and nobody outside can give
// away coins.
struct Limits {
    double smallest, largest;
};
const std::map<std::string, Limits> changeable = {{"InGameHint1Time", {1, 120}},
                                                  {"MoveSpeed", {50, 400}},
                                                  {"AlignSpeed", {5, 60}},
                                                  {"LayerAppearDuration", {0.1, 2}},
                                                  {"LayerAppearDelay", {0, 0.5}}};

constexpr std::chrono::milliseconds timeInGroup = std::chrono::days(14);

}  // namespace

std::string GlobalDataModule::CheckTable(const std::string& jsonData) {
    try {
        for (const auto& [column, value] : Json::Read<std::map<std::string, double>>(jsonData)) {
            const auto limits = changeable.find(column);
            if (limits == changeable.end()) return column + ": is the same for everybody";
            if (!(value >= limits->second.smallest && value <= limits->second.largest))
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
