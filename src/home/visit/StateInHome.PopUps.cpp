#include "home/visit/StateInHome.h"

#include <algorithm>

#include "ads/AdSubSystem.h"
#include "deco/furnitureshop/FurnitureShop.h"
#include "engine/ui/Touch.h"
#include "home/rooms/RoomManager.h"
#include "scenes/Attention.h"
#include "scenes/ClientMgr.h"
#include "shop/bonus/DailyGift.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// The gifts of the day, by the numbers that the save knows.
enum class DailyLoginPopupFunc { DailyAd = 1, PiggyBank = 2 };

int WonLevels() { return InGameLevelSubSystem::Instance().GetPassedLevelCount(); }

}  // namespace

// ---- An interstitial comes before everything else ----

// Where one may be shown now; empty when none may.
std::string StateInHome::ShouldPlayInt() const {
    auto& ads = AdSubSystem::Instance();
    if (ads.CheckSkipPauseInt() || !MayOffer()) return {};
    const auto& trip = ClientMgr::Instance();
    if (!trip.TryIntAd.empty() && ads.CanPlayInterstitial(trip.TryIntAd)) return trip.TryIntAd;
    if (trip.EnterScene == SceneType::TileGame && ads.CanPlayInterstitial(ConstDefine::InGameBack2HomeInt))
        return ConstDefine::InGameBack2HomeInt;
    return {};
}

// An interstitial counts as an offer. Only the pack for this moment may follow it, and then the home goes on.
void StateInHome::PlayInt(const std::string& position) {
    const Callback<> goOn = Bound(visit_.get(), [this] { ExternalCheck(); });
    const auto offer = [this, goOn](bool) {
        if (!MayPopUp()) return goOn();
        PackGroupSubSystem::Instance().CheckPopupForLack(PackGroupPopupType::IntSuc, goOn, goOn);
    };
    NoteOffer();
    AdSubSystem::Instance().PlayInterstital(position, Bound(visit_.get(), offer));
}

// ---- One thing after the other ----

// Lets the player arrive first, also when his curtain opens slowly.
Routine StateInHome::Greet() {
    TouchMaskHold quiet = TouchMaskHold::Take();
    co_await Seconds(0.5f);
    if (UITransitionController::CurInstance()) co_await While(UITransitionController::CurInstance);
    quiet.Release();
    co_await CheckSomething();
}

void StateInHome::ExternalCheck() {
    if (!visit_) return;
    enterHomeRoutine_.Stop();
    enterHomeRoutine_ = RoutineManager::Instance().StartRoutine(CheckSomething());
}

Routine StateInHome::CheckSomething() {
    DebugUtil::Log("CheckSomething");
    if (!winsAtOffer_) winsAtOffer_ = WonLevels();
    ShowWonCoins();
    co_await Seconds(0.1f);  // What follows a close may open something, too.
    while (!MayPopUp()) {
        co_await Until([this] { return MayPopUp(); });
        co_await Seconds(1);  // A player who has closed one thing may want to open the next.
    }
    if (areCoinsFlying_) {
        co_await While([this] { return areCoinsFlying_; });
        co_await Seconds(1);  // The number runs up, and any window would hide it.
    }
    for (const HomeCheck& check : Checks) {
        if (!MayPopUp()) co_return ExternalCheck();
        if (check.when == HomeCheck::AfterLevel && ClientMgr::Instance().EnterScene != SceneType::TileGame)
            continue;
        if ((check.canWait && shown_.size() >= 2) || (check.sells() && !MayOffer())) continue;
        if (check.comesOnce && std::ranges::count(shown_, check.tag)) continue;
        if (!check.show()) continue;
        if (check.pause > 0) {
            const TouchMaskHold quiet = TouchMaskHold::Take();
            co_await Seconds(check.pause);
            if (!MayPopUp()) co_return ExternalCheck();
        }
        if (!check.window.empty() && !UIManager::Instance().OpenWindow(check.window)) continue;
        Touch::LetLook();
        if (check.sells()) NoteOffer();
        shown_.push_back(check.tag);
        DebugUtil::Log("Enter Home check interrupted by " + check.tag);
        co_await NextFrame();
        if (MayPopUp()) co_return;  // There was nothing to see, and there would be nothing again and again.
        co_await Until([this] { return MayPopUp(); });
        co_return ExternalCheck();
    }
}

bool StateInHome::MayPopUp() const { return visit_ && Attention::IsFree(); }

bool StateInHome::MayOffer() const { return !visit_ || (winsAtOffer_ && WonLevels() >= *winsAtOffer_ + 3); }

void StateInHome::NoteOffer() { winsAtOffer_ = WonLevels(); }

bool StateInHome::Offer(const std::function<bool()>& show) {
    if (!MayOffer() || !show()) return false;
    NoteOffer();
    return true;
}

bool StateInHome::OfferInterstitial(const std::string& position, Callback<> next) {
    return Offer([&] {
        auto& ads = AdSubSystem::Instance();
        if (!ads.CanPlayInterstitial(position)) return false;
        ads.PlayInterstital(position, [next](bool) { next(); });
        return true;
    });
}

// ---- Once a day ----

// On the player's way home from a level.
bool StateInHome::CheckDailyLoginPopup() {
    StateInHome& home = Instance();
    if (ClientMgr::Instance().EnterScene != SceneType::TileGame || !home.MayPopUp()) return false;
    auto& ads = AdSubSystem::Instance();
    auto& seen = StorageManager::Instance().GetStorage<StorageMain>()->DailyLoginTime;
    const auto popUp = [&](DailyLoginPopupFunc what, const char* window) {
        if (CommonUtils::IsToday(seen.Get(int(what)))) return false;
        seen.Set(int(what), CommonUtils::GetCurTime());
        // A gift that costs no video is his before he sees it.
        const bool isHis = what == DailyLoginPopupFunc::DailyAd && !ads.HasAds();
        const Args given = isHis ? Args{DailyGift::Give(DailyGift::Today())} : Args();
        return UIManager::Instance().OpenWindow(window, given) != nullptr;
    };
    const auto bonus = [&] { return popUp(DailyLoginPopupFunc::DailyAd, UINameConst::UIDailyBonus); };
    const auto pig = [&] { return popUp(DailyLoginPopupFunc::PiggyBank, UINameConst::UISafeBox); };
    return (ads.CanShowDailyBonus() && (ads.HasAds() ? home.Offer(bonus) : bonus())) ||
           (ads.CanPiggyGet() && home.Offer(pig));
}

bool StateInHome::IsCurRoomShouldPopupFurnitureShop() {
    if (!FurnitureShop::IsOpen()) return false;
    const int room = RoomManager::Instance().CurrentInRoom()->ResId();
    auto& opened = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.RoomFurnitureShopPopupTime;
    if (opened.Contains(room)) return !CommonUtils::IsToday(opened.Get(room));
    opened.Set(room, 0);
    return false;
}

Routine StateInHome::PopUpFurnitureShop() {
    co_await NextFrame();  // By then the curtain has gone.
    const auto open = [] {
        return IsCurRoomShouldPopupFurnitureShop() &&
               UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
    };
    if (MayPopUp() && Offer(open)) Touch::LetLook();
}
