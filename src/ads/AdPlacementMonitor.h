#pragma once

#include <functional>
#include <string>

#include "engine/objects/Component.h"

// Tells analytics how often a button that offers an advertisement can be used. Each time that it becomes
// usable counts once.
class AdPlacementMonitor : public Component {
public:
    using CustomCheck = std::function<bool()>;

    void Created() override;
    // Looks whether the player can use it now.
    void Check();

protected:
    void Watch(const std::string& placement, CustomCheck customCheck);
    virtual bool IsSeen() const;
    virtual int Event() const = 0;  // A CommonMonetizationAdEventType.

    std::string placementId_;

private:
    CustomCheck customCheck_;
    bool wasSeen_ = false;
};
