/*
 * Sends each of the consent calls on to Pending under the method's own name and keeps no consent
 * itself.
 */
#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The player's consent, which comes before everything else.
class PrivacyModel : public Singleton<PrivacyModel> {
public:
    bool ShouldShowPrivacy() { return Pending("PrivacyModel::ShouldShowPrivacy", false); }
    void TryToShowPrivacy() { Pending("PrivacyModel::TryToShowPrivacy"); }
    void SetPrivacyAgreed(bool agreed) { Pending("PrivacyModel::SetPrivacyAgreed"); }

private:
    friend class Singleton<PrivacyModel>;
};
