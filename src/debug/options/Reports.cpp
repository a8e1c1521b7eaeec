// What the log tells, and what the game shows of itself.

#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "debug/options/DebugOptions.h"
#include "debug/panel/StatusLines.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/NoticeController.h"
#include "util/CameraManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/spare/RenderTextureFactory.h"

namespace {

// Writes lists of windows and atlases to the log, opens two windows for a look at their texts, and
// changes two display settings. The settings work through a getter and a setter, so the panel asks
// the game for the current value and keeps no copy of its own. The other entries are plain
// actions.
void LeadIntoLevel() {
    const auto& texts = LocalizationManager::Instance();
    NoticeUIData notice;
    notice.DescString = texts.GetLocalizedString("&key.UI_HOME_LACKCOINS_Content");
    notice.OKButtonText = texts.GetLocalizedString("&key.UI_HOME_LACKCOINS_BUTTON_StartColoring");
    CommonUtils::OpenCommonConfirmWindow(notice);
}

void ListWindows() {
    // Goes through the root's direct children only. Inactive windows are listed too, with False.
    for (const auto& window : UIRoot::Instance().mRoot->Children())
        DebugUtil::Log("{0} is {1}", window->name, window->IsActiveSelf() ? "True" : "False");
}

void ListAtlases() {
    for (const std::string& atlas : ResourcesManager::Instance().GetAllCachedAtlasName())
        DebugUtil::Log(atlas);
}

void SmoothPictures(int level) {
    // The level is set before the cameras render again, as the new pictures are to be made with
    // it.
    RenderTextureFactory::Instance().SetAntiAliasing(level);
    CameraManager::ReRenderAll();
}

constexpr int hides = DebugOption::Hides;

// The four actions carry the hides flag, the two settings do not.
const DebugOption options[] = {
    {"ShowDebugInfo", "显示Debug信息",
     DebugOption::Toggle([] { return StatusLines::AreShown(); }, StatusLines::Show)},
    {"AntiAliasing", "抗锯齿",
     DebugOption::Number([] { return RenderTextureFactory::Instance().AntiAliasing(); }, SmoothPictures)},
    {"TestTovelingGuide", "找关卡", LeadIntoLevel, hides},
    {"PrintCanvas", "打印界面", ListWindows, hides},
    {"ViewAllLocaleStrings", "多语言一览", [] { UIManager::Instance().OpenWindow(UINameConst::DebugLocale); },
     hides},
    {"PrintCurSpriteAtlas", "打印当前图集", ListAtlases, hides},
};
const DebugOptions reports("报告 Test", options);

}  // namespace
