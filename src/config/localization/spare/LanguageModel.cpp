/*
 * Reads the player's language and OrigLocale from the saved StorageCommon; a missing record and an
 * empty entry both count as "en", by way of OrEnglish.
 */
#include "config/localization/LanguageModel.h"

#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

static std::string OrEnglish(const std::string& locale) { return locale.empty() ? "en" : locale; }

std::string LanguageModel::GetLocale() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    return OrEnglish(saved ? saved->Locale.Get() : "");
}

std::string LanguageModel::GetOrigLLocale() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    return OrEnglish(saved ? saved->OrigLocale.Get() : "");
}
