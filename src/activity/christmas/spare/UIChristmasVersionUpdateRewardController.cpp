/*
 * Gives the player Christmas bells as soon as the window opens, three unless the first argument
 * names another number.
 */
#include <string>

#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/HomeWindow.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

namespace {

// Bells for who has a new version of the game. "3" says how many.
class UIChristmasVersionUpdateRewardController : public HomeWindow {
    void PrivateAwake() override { BindWayOut("Root/OKButton"); }
    void OnOpenWindow(const Args& objs) override {
        int bells = 3;
        // When the text can't be read, the assignment is never reached and bells stays at 3. The
        // fault is logged, and the gift is made all the same.
        const std::string fault = FaultOf([&] {
            if (objs.Count() > 0) bells = ReadNumber(objs.Get<std::string>(0, ""));
        });
        if (!fault.empty()) DebugUtil::LogError("Christmas bells: {0}", fault);
        SetText("Root/TextGroup/TextCount", "×" + std::to_string(bells));
        UserData::Instance().Give({RewardOf(ResourceId::ChristmastBell, bells)},
                                  {BiEventRovanti::ITEM_CHANGE_REASON_XRISMAS, "2"});
    }
};
REGISTER_WINDOW(UIChristmasVersionUpdateRewardController);

}  // namespace
