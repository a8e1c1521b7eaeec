#pragma once

#include <map>

#include "engine/data/Preferences.h"
#include "engine/objects/SceneObject.h"
#include "framework/SubSystem.h"
#include "util/DebugUtil.h"

// The shop's cells, for whoever wants them at hand before a window needs them.
enum class TemplateName {
    UIShopBaseBundleItem = 0,
    UIShopBaseCommodityItem = 1,
    UIShopBaseCommodityAbbreviationItem = 2,
    UIShopBaseBundleCommodityItem1 = 3,
    UIShopTimeLimitedActivityBundleItem1 = 4,
    UIShopTimeLimitedActivityBundleItem2 = 5
};

// Keeps templates at hand, and a stored flag for the home.
class PreloadSubSystem : public GlobalSystem<PreloadSubSystem>, public IInitable {
public:
    void Init() override {}
    void Release() override {
        DebugUtil::Log("PreloadSubSystem Release");
        PreloadTemplates.clear();
    }

    std::map<TemplateName, Ref<SceneObject>> PreloadTemplates;
    // Forgets them all, and loads none, whatever its name says: windows load their own in a moment.
    void PreloadAsset() { PreloadTemplates.clear(); }

    void SetExceptTag(int tag) { Preferences::SetInt(key_, tag); }

    // ---- Spare: the game does without these ----

    SceneObject* GetTemplate(TemplateName name) const {
        const auto found = PreloadTemplates.find(name);
        return found == PreloadTemplates.end() ? nullptr : found->second.Get();
    }
    int ExceptTag() const { return int(Preferences::GetInt(key_)); }

private:
    static constexpr const char* key_ = "PlayerPrefs_TimeLimit_ExceptTag";
};
