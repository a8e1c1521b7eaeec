#pragma once

#include <string>

#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

// A bubble beside something, with what is in it. A tap anywhere else closes it.
class TipRewardController : public UIWindowController {
public:
    // Rewards that have no place any more are left out; without any, the bubble closes.
    void ShowTipMsg(const CommonUtils::Amounts& rewards, const SceneObject& node, float offsetX,
                    float offsetY);
    // Shows the rewards of a text such as "201,100#101,5".
    void ShowTipMsg(const std::string& rewardConfig, const SceneObject& node);

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
};
