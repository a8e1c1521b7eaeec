/*
 * Works out from two marks in Preferences and a flag in the save whether the player's consent
 * still holds. HasAgreed reads what SetPrivacyAgreed has written, and both depend on HasListeners.
 */
#include "network/PrivacyModel.h"

#include "config/ConfigurationController.h"
#include "engine/data/Preferences.h"
#include "plugins/SDK.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"

namespace {

constexpr const char* onDevice = "GDPR";
constexpr const char* withoutListeners = "GDPRWithoutListeners";

}  // namespace

bool PrivacyModel::HasAgreed() const {
    const auto saved = StorageManager::Instance().GetStorage<StorageTovel>();
    const bool hasAgreed = Preferences::Has(onDevice) || (saved && saved->Privacy_agreed);
    // The second mark counts only while there are listeners. Whoever agreed without any and then
    // gets a server is back at false, until SetPrivacyAgreed deletes the mark.
    return hasAgreed && !(Preferences::Has(withoutListeners) && HasListeners());
}

bool PrivacyModel::HasListeners() const {
    const SDK& services = SDK::Instance();
    return ConfigurationController::Instance().HasAPIServer() || services.firebasePlugin ||
           services.adjustPlugin;
}

void PrivacyModel::SetPrivacyAgreed(bool agreed) {
    Preferences::SetInt(onDevice, 1);
    if (HasListeners())
        Preferences::Delete(withoutListeners);
    else
        Preferences::SetInt(withoutListeners, 1);
    if (const auto saved = StorageManager::Instance().GetStorage<StorageTovel>())
        saved->Privacy_agreed = agreed;
}
