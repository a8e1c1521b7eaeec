// What a player is to the tables, and how the game shows and deals.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/ReplaceLocalConfigManager.h"
#include "config/localization/spare/AddedI18nConfig.h"
#include "debug/options/DebugOptions.h"
#include "scenes/TovelingDataUtils.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"

namespace {

// Changes which group and type the player belongs to, how texts are shown and a few global
// switches. The group and the type are checked against the ad tables before they are saved, so an
// unknown number throws and leaves the record as it was. Replacing words takes three entries: a
// key, the words, and the action that joins them.
StorageMain& Saved() { return *StorageManager::Instance().GetStorage<StorageMain>(); }

// The wheel begins anew, since another one belongs to him now.
void SetGroup(int group) {
    // The group is looked up by the platform column of the common rows.
    const auto& rows = AdDataConfigManager::Instance().table.common;
    if (std::ranges::find(rows, group, &AdCommonDataJson::platform) == rows.end())
        throw std::invalid_argument("no such group");
    Saved().AdData.PlatformGroup = group;
    Saved().Spin.SpinJackpotCount = Saved().Spin.SpinCount = 0;
    // Runs last, when the new group and the emptied wheel are already in the record.
    AdSubSystem::Instance().DoControl();
}

void SetUserType(int type) {
    if (!AdDataConfigManager::Instance().GetCommonData(type)) throw std::invalid_argument("no such kind");
    Saved().AdData.UserGroup = type;
    // The flag is saved together with the type, to mark it as forced.
    Saved().AdData.IsForceServerSubUserType = true;
    DebugUtil::Log("Debug Set UserType {0}", type);
}

void ShowKeys() {
    // Keys are switched on before the way back to the login, so that the screens built from there
    // on show them.
    LocalizationManager::Instance().ForceShowKey();
    TovelingDataUtils::Instance().BackToLogin();
}

// Words that windows show from now on in the place of a key's own, in all languages.
std::string textKey, words;
void ReplaceWords() {
    // Both fields start empty, so I18nKey and I18nText have to be filled in first.
    if (textKey.empty() || words.empty()) throw std::invalid_argument("which words for which key?");
    AddedI18nConfig row;
    // Walks over the fields of the row by reflection, so a new language needs no change here. The
    // cast holds only as long as every field is a std::string.
    for (const Field& language : TypeOf<AddedI18nConfig>().FieldsOf())
        *static_cast<std::string*>(language.at(&row)) = words;
    // Set after the loop, which may have written the words into Key as well. For the key "UI_ok"
    // and the words "Fine", the languages hold "Fine" and Key ends as "UI_ok".
    row.Key = textKey;
    ReplaceLocalConfigManager::Instance().AddedI18nConfigs({row});
}

const DebugOption options[] = {
    {"DebuglogSwitch", "Log开关", DebugOption::Toggle(DebugUtil::LogEnable)},
    {"DebugRandomLevel", "Debug关型不指定", DebugOption::Toggle(DebugSwitches::DEBUG_FORCE_RANDOM)},
    {"CurPlatform", "当前分层",
     DebugOption::Number([] { return AdSubSystem::Instance().GetCurPlatformUserGroup(); }, SetGroup)},
    {"CurUserType", "当前行为分层",
     DebugOption::Number([] { return AdSubSystem::Instance().CurUserType(); }, SetUserType)},
    {"IsFBVersion", "是否FB版本", DebugOption::Toggle(DebugSwitches::isFBVersion)},
    {"Showi18nKey", "强制显示多语言key", ShowKeys},
    {"I18nKey", "多语言key", DebugOption::Text(textKey)},
    {"I18nText", "多语言文本", DebugOption::Text(words)},
    {"AddI18nConfig", "替换多语言文本", ReplaceWords},
};
const DebugOptions switches("开关、快捷设置 Property", options);

}  // namespace
