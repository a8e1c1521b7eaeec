/*
 * Takes modules out of the hub, and gives developers texts about the two places where groups are
 * kept. L1 is what the hub stores of the documents, and L2 is the pin of each module. The commands
 * pick a module by its position in modules_; a number that fits none leads to a list or, when
 * clearing, to all modules.
 */
#include "config/segmentation/ConfigHubManager.h"

#include <fmt/format.h>

#include "util/DebugUtil.h"

void ConfigHubManager::Unregister(ConfigManagerBase& module) {
    // The address is compared, not the Guid(). The modules behind a removed one move up, so their
    // numbers for the commands below drop by one.
    if (!std::erase(modules_, &module))
        DebugUtil::LogError("ConfigHub -> unregister {0} from config hub cannot be found.", module.Guid());
}

// ---- For developers ----

static std::string Shortened(const std::string& text) {
    constexpr std::size_t longest = 200;
    return text.size() <= longest ? text : text.substr(0, longest) + "...";
}

ConfigManagerBase* ConfigHubManager::ModuleAt(int index) const {
    // With three modules, 0 to 2 fit, while -1 and 3 give null. The sign is checked before the
    // cast, which would turn -1 into a huge number.
    return index >= 0 && index < int(modules_.size()) ? modules_[std::size_t(index)] : nullptr;
}

std::string ConfigHubManager::DebugCacheGetRemote() {
    AskForAll();
    // Says only that the question was put, not how it went.
    return "ok";
}

std::string ConfigHubManager::DebugGroupList() const {
    std::string text = "Modules:\n";
    for (std::size_t i = 0; i < modules_.size(); ++i) {
        const auto& used = modules_[i]->MetaData();
        // Nothing after the colon means that the module uses the values of the game.
        text += fmt::format("{} - [{}]:{}\n", i, modules_[i]->Guid(), used ? used->Text() : "");
    }
    return text;
}

std::string ConfigHubManager::DebugCacheL1List(bool cacheStatus) const {
    std::string text = "Modules:\n";
    for (std::size_t i = 0; i < modules_.size(); ++i) {
        const std::string guid = modules_[i]->Guid();
        text += fmt::format("{} - [{}]", i, guid);
        if (cacheStatus) text += Stored(guid) ? ":cached" : ":null";
        text += '\n';
    }
    return text;
}

std::string ConfigHubManager::DebugCacheL1Get(int index) const {
    const ConfigManagerBase* module = ModuleAt(index);
    if (!module) return DebugCacheL1List(true);
    const auto stored = Stored(module->Guid());
    if (!stored) return fmt::format("[{}] - null", module->Guid());
    std::string text = fmt::format("[{}]\n", stored->Guid);
    // The keys are texts and sorted as such, so group "10" comes before group "2".
    for (const auto& [number, group] : stored->Groups) text += group.Text() + '\n';
    return Shortened(text);
}

std::string ConfigHubManager::DebugCacheL1Clear(int index) {
    if (const ConfigManagerBase* module = ModuleAt(index)) {
        Forget(module->Guid(), fmt::format("debug clear {}", index));
        return fmt::format("[{}] cleared!", module->Guid());
    }
    for (const ConfigManagerBase* module : modules_) Forget(module->Guid(), "debug clear all");
    return "L1 all cleared";
}

std::string ConfigHubManager::DebugCacheL2Get(int index) const {
    // Not const, since GetCacheString() may remove a lapsed pin.
    ConfigManagerBase* module = ModuleAt(index);
    return module ? module->GetCacheString() : DebugCacheL1List(false);
}

std::string ConfigHubManager::DebugCacheL2Clear(int index) {
    if (ConfigManagerBase* module = ModuleAt(index)) return module->DebugCacheClear();
    std::string text;
    for (ConfigManagerBase* module : modules_) text += module->DebugCacheClear() + '\n';
    return text;
}
