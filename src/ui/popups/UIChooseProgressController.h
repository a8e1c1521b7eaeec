#pragma once

#include <memory>
#include <string>

#include "ui/UIWindow.h"

namespace QuorraKit::Network::API::Protocol {
class Profile;
}

// What a save tells at a glance: how far the player has come in it, and when that was. What can't be read is
// 0.
struct ChooseProgressData {
    int Level = 0;
    int Deeds = 0;          // How much the player has done.
    std::int64_t Time = 0;  // Milliseconds since 1970, UTC.
    int DiamoNum = 0;

    explicit ChooseProgressData(const std::string& json);
};

// Two devices went different ways, and the player chooses between the progress on this one, at the right, and
// the server's. Nothing else closes the window. What he doesn't choose is kept aside.
class UIChooseProgressController : public UIWindowController {
public:
    using Profile = QuorraKit::Network::API::Protocol::Profile;

    void SetData(std::shared_ptr<const Profile> serverProfile);
    // Whether the player is being asked just now.
    static bool IsOpenWindow() { return shown_ && shown_->IsWindowOpened(); }

private:
    void PrivateAwake() override;
    bool OnBack() override { return true; }

    void Show(const std::string& side, const ChooseProgressData& progress, bool isFurther);
    void AskAgain(bool usesServer);
    void Choose(bool usesServer);

    std::shared_ptr<const Profile> serverProfile_;
    std::string furthestLevel_;  // In the home that is recommended.
    inline static Ref<UIChooseProgressController> shown_;
};
