#include "plugins/SDK.h"

#include "config/ConfigurationController.h"
#include "engine/system/Pending.h"
#include "plugins/FacebookSDKPlugin.h"
#include "plugins/local/LocalSocialNetwork.h"

SDK::SDK() = default;
SDK::~SDK() = default;

void SDK::Initialize(bool) {
    Pending("SDK::Initialize");
    if (!ConfigurationController::Instance().LocalServices) return;
    socialNetwork = std::make_unique<LocalSocialNetwork>();
    auto facebook = std::make_unique<FacebookSDKPlugin>(*socialNetwork);
    facebook->Initialize();
    facebook_ = std::move(facebook);
    loginService = facebook_.get();
}
