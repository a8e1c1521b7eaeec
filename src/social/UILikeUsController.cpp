/*
 * Shows the invitation to the makers' page and rewards the player for following it. Opening
 * records the invitation in the save, where SocialSubSystem looks to time the next one. Quitting
 * and putting it off only report the choice and close, while a like opens the page and starts
 * Thank(), which waits, closes the window and then hands over to SocialSubSystem for the reward.
 */
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/system/Machine.h"
#include "network/MirelBI.h"
#include "social/SocialSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "ui/Global.h"
#include "ui/HomeWindow.h"
#include "ui/popups/WaitingHold.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// The neighbour invites the player to the makers' own page. Whoever has looked there for two seconds gets
// diamonds.
class UILikeUsController : public HomeWindow {
    void PrivateAwake() override {
        // Both ways out differ only in the word they report. The pointer itself is captured, so
        // choice has to outlive the window, as a literal does.
        const auto leave = [this](const char* choice) {
            return Bound(this, [this, choice] {
                Report(choice);
                CloseWindowWithinUIMgr(true);
            });
        };
        BindWayOut("Root/CloseButton", leave("quit"));
        BindEvent("Root/LaterButton", leave("later"));
        BindEvent("Root/LikeUsButton", Bound(this, &UILikeUsController::OnLike));
        if (SceneObject* place = GetItem("Root/Middle/Person"))
            CommonUtils::CreateSpineNpcAt(*place, ConstDefine::NeighbourNpcID, "happy", false);
    }

    void OnOpenWindow(const Args&) override {
        auto& saved = StorageManager::Instance().GetStorage<StorageTovel>()->LikeUsData;
        // Written on opening and not on an answer, so whichever way the player leaves, he counts
        // as asked today.
        saved.Dt = CommonUtils::GetCurTime();
        saved.Has_popuped = true;
        SetText("Root/Middle/Bubble/TextCount",
                std::to_string(MainDataConfigManager::Instance().GlobalConfig().LikeUsBonusDiamond));
        if (UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Decorating)
            UIDecorationMainController::CancelSelect();
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_LIKE_US_POP);
    }

    void OnLike() {
        Report("likeusnow");
        // Comes before the address is opened, since that can put the game in the background at
        // once.
        AdSubSystem::Instance().SkipAPauseInt();
        Machine::OpenAddress(Global::OwnPage());
        Start(Thank());
    }

    // The game may stand still behind the page that the player looks at.
    Routine Thank() {
        // A local of the routine, so it is held through the two seconds until the close has been
        // requested.
        const WaitingHold waiting = WaitingHold::Take();
        co_await RealSeconds(2);
        // The reward waits for the close callback instead of being stacked on this window. The
        // callback captures nothing, so it doesn't need the window to be there still.
        CloseWindowWithinUIMgr(true, [] { SocialSubSystem::Instance().LikedUs(); });
    }

    static void Report(const char* choice) {
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_LIKE_US_CLICK, choice);
    }
};
REGISTER_WINDOW(UILikeUsController);

}  // namespace
