#pragma once

#include <functional>
#include <memory>
#include <string>

#include "plugins/FacebookSDKPlugin.h"
#include "plugins/SDK.h"
#include "standins/LocalSocialNetwork.h"

// Players can sign in with the social network of our own, which asks them for their face, as long as it
// lives.
class OwnNetwork {
public:
    // It may be heard what the game tells it.
    explicit OwnNetwork(std::function<void(const std::string&)> heard = [](const std::string&) {}) {
        SDK::Instance().socialNetwork = std::make_unique<LocalSocialNetwork>(std::move(heard));
        plugin_ = std::make_unique<FacebookSDKPlugin>(*SDK::Instance().socialNetwork);
        SDK::Instance().loginService = plugin_.get();
    }
    OwnNetwork(const OwnNetwork&) = delete;
    ~OwnNetwork() {
        SDK::Instance().loginService = nullptr;
        SDK::Instance().socialNetwork = nullptr;
    }

    static constexpr const char *question = "Common/UISignIn", *fox = "Root/Faces/Fox";

private:
    std::unique_ptr<FacebookSDKPlugin> plugin_;
};
