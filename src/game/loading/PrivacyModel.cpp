#include "game/loading/PrivacyModel.h"

#include "engine/data/Preferences.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "tilegame/progression/LevelOption.h"
#include "ui/UIManager.h"

namespace {

constexpr const char* onDevice = "GDPR";

}  // namespace

// Whoever starts a level by its number works on it, and is nobody's player.
bool PrivacyModel::ShouldShowPrivacy() const {
    const auto saved = StorageManager::Instance().GetStorage<StorageTovel>();
    return !LevelOption::Level() && !Preferences::Has(onDevice) && !(saved && saved->Privacy_agreed);
}

bool PrivacyModel::TryToShowPrivacy() { return UIManager::Instance().OpenTovelingWindow("PrivacyPolicy"); }

void PrivacyModel::SetPrivacyAgreed(bool agreed) {
    Preferences::SetInt(onDevice, 1);
    if (const auto saved = StorageManager::Instance().GetStorage<StorageTovel>())
        saved->Privacy_agreed = agreed;
}
