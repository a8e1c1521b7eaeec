#include "shop/windows/RewardToSee.h"

namespace {

// The diamonds that a piggy bank has given the player.
class UISafeBoxRewardController : public RewardToSee {
public:
    UISafeBoxRewardController() : RewardToSee(2.5f) {}

private:
    void OnOpenWindow(const Args& objs) override {
        SetText("Root/PropsReward/PropsCount", "×" + std::to_string(objs.Get(0, 0)));
        CloseCB = objs.Get(1, Callback<>());
    }
};
REGISTER_WINDOW(UISafeBoxRewardController);

}  // namespace
