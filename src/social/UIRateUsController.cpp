/*
 * Asks for a rating and saves what came of it in RateUsData, from which RateUsModel decides
 * whether to ask again. Opening stamps the time, so the close button only puts the question off to
 * another day, while the other two buttons set Finished and end it for good.
 */
#include "network/MirelBI.h"
#include "social/support/ContactUsModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/Global.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// The neighbour asks how the player likes the game. Who does can say so in the store, and who doesn't tells
// the support. Both are an answer.
class UIRateUsController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/CloseButton", Bound(this, [this] {
                       Report("quit");
                       CloseWindowWithinUIMgr(true);
                   }));
        // The object names don't tell the roles: LikeUsButton leads to the store and RateUsButton
        // to the support.
        BindEvent("Root/LikeUsButton", Bound(this, &UIRateUsController::OnRate));
        CommonUtils::SetVisible(BindEvent("Root/RateUsButton", Bound(this, &UIRateUsController::OnContact)),
                                ContactUsModel::HasSupport());
        if (SceneObject* place = GetItem("Root/Middle/Person"))
            CommonUtils::CreateSpineNpcAt(*place, ConstDefine::NeighbourNpcID, "idle", false);
    }

    void OnOpenWindow(const Args&) override { Answer().LastPopUpTime = CommonUtils::GetTimeStamp(); }

    void OnRate() {
        Report("rate");
        // The tap alone counts as the answer; nothing here hears whether he really leaves a
        // rating.
        Answer().Finished = true;
        Global::OpenAppStore();
        CloseWindowWithinUIMgr(true);
    }

    void OnContact() {
        Report("contact");
        Answer().Finished = true;
        // Opening the support window is left to the close callback, so that it follows this
        // window.
        CloseWindowWithinUIMgr(true, [] { UIManager::Instance().OpenWindow(UINameConst::UIContactUs); });
    }

    // Gives a reference into the storage, so assigning through it changes the stored record
    // itself.
    static StorageTovelRateUs& Answer() {
        return StorageManager::Instance().GetStorage<StorageTovel>()->RateUsData;
    }
    static void Report(const char* choice) {
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_RATEUS, choice,
                               std::to_string(InGameLevelSubSystem::Instance().GetCurLevelCount()));
    }
};
REGISTER_WINDOW(UIRateUsController);

}  // namespace
