/*
 * Measures how long six managers take to set up their tables and texts. Key, storage, resources
 * and the made-up words are prepared once before the timed loop, so that only the InitConfigs
 * calls count. Afterwards the shared state is put back for whatever runs next in this process.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "config/localization/LocaleConfigManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/objects/ObjectWorld.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/IapDataConfigManager.h"
#include "storage/StorageManager.h"
#include "support/Saves.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/ConflictDialogManager.h"

namespace {

// All tables of the game, and ten languages of 3,000 texts: the loading bar waits for them.
void ReadAllTables(benchmark::State& state) {
    // Made and written as JSON once; each language then gets this same text.
    LocaleRows rows;
    for (int i = 0; i < 3000; ++i)
        rows.push_back({fmt::format("UI_some_window_text_{}", i),
                        "Three alike in your seats vanish and make room again."});
    const std::string words = Json::Write(rows);
    ProvideKey();
    StorageManager::Instance().Init();
    Resources::SetFolder("build/pack.assets");
    // Answers only for the language files, without those of the story, and has nothing for other
    // paths. It holds words by reference.
    Resources::SetSource([&](const std::string& path, ResourceKind) {
        return path.starts_with("Configs/LocaleConfig/locale_") && path.find("story") == path.npos
                   ? std::optional(words)
                   : std::nullopt;
    });
    LocaleConfigManager::Instance().LoadBakLocale();
    for (auto _ : state) {
        MainDataConfigManager::Instance().InitConfigs();
        IapDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        ConflictDialogManager::Instance().InitConfigs();
        LocaleConfigManager::Instance().InitConfigs();
        M3ConfigManager::Instance().InitConfigs();
    }
    // The source refers to words, which ends with this function, so it has to be taken out first.
    Resources::SetSource({});
    ObjectWorld::Instance().Clear();
}
BENCHMARK(ReadAllTables)->Unit(benchmark::kMillisecond);

}  // namespace
