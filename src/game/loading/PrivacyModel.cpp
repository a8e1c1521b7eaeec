/*
 * Looks for consent in two places, a preference on the device and a field of the save, and takes
 * either as enough, while TryToShowPrivacy opens the window without asking whether it is needed.
 */
#include "game/loading/PrivacyModel.h"

#include "engine/data/Preferences.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "tilegame/progression/LevelOption.h"
#include "ui/UIManager.h"

namespace {

constexpr const char* onDevice = "GDPR";

}  // namespace

bool PrivacyModel::HasAgreed() const {
    // Without a record of this kind the preference decides alone.
    const auto saved = StorageManager::Instance().GetStorage<StorageTovel>();
    return Preferences::Has(onDevice) || (saved && saved->Privacy_agreed);
}

// Whoever starts a level by its number works on it, and is nobody's player.
bool PrivacyModel::ShouldShowPrivacy() const { return !LevelOption::Level() && !HasAgreed(); }

bool PrivacyModel::TryToShowPrivacy() { return UIManager::Instance().OpenTovelingWindow("PrivacyPolicy"); }

void PrivacyModel::SetPrivacyAgreed(bool agreed) {
    Preferences::SetInt(onDevice, 1);
    if (const auto saved = StorageManager::Instance().GetStorage<StorageTovel>())
        saved->Privacy_agreed = agreed;
}
