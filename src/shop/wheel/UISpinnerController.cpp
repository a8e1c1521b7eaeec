/*
 * Shows the reward wheel, starts turns for diamonds or a video, and plays what they bring. Both
 * ways get a field from AdSubSystem::TurnSpin through Draw and pass it to TurnTo, which starts the
 * routine ShowTurn. The prize meanwhile waits in the saved data until TakeSpinPrize hands it over.
 * Depending on the field, a jackpot window, a reward window or the offer of a second turn follows,
 * and their callbacks end in GoOn. That resets the wheel and starts a turn that has been waiting
 * in next_.
 */
#include <memory>
#include <string>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Touch.h"
#include "home/formats/HomeTable.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/wheel/WheelPrize.h"
#include "storage/resources/DiamondModel.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

using SpinType = AdSubSystem::SpinType;
using SpinRVState = AdSubSystem::SpinRVState;

// The turn's whole length includes the blur, so 9 seconds remain after it.
constexpr float secondsToBlur = 1.5f, secondsOfTurn = 10.5f;
constexpr float secondsOfJackpot = 3, secondsOfTile = 1.2f;
// Six fields make the full circle; field 2 stands at 120 degrees.
constexpr float degreesOfField = 60;

// Buttons take no taps while this exists: they would have no answer. It ends with its routine, also when a
// window covers the wheel before that is through.
class Rest {
public:
    explicit Rest(SceneObject& buttons) : buttons_(&buttons.GetOrAdd<CanvasGroup>()) {
        buttons_->interactable = false;
    }
    ~Rest() {
        if (buttons_) buttons_->interactable = true;
    }
    // The end of a copy would switch the buttons on while the first one still holds them.
    Rest(const Rest&) = delete;

private:
    const Ref<CanvasGroup> buttons_;
};

// The reward wheel. A turn is decided and paid with the tap; what follows only shows it. Whoever leaves
// before it stops has his prize all the same.
class UISpinnerController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn/BtnDisplayReturn");
        BindEvent("Root/LeftButtonGroup/ButtonNewTile", Bound(this, &UISpinnerController::OnNewTileClicked));
        BindEvent("Root/ButtonGroup/ButtonWatch", Bound(this, &UISpinnerController::OnWatchRV));
        BindEvent("Root/ButtonGroup/ButtonBuy", Bound(this, &UISpinnerController::OnBuySpinClicked));
        SetText("Root/ButtonGroup/ButtonBuy/DiamondCount/Text",
                std::to_string(AdDataConfigManager::Instance().GlobalData().Spin_Once_Diamond));
        VideoButton::Bind(GetItem("Root/ButtonGroup"), "ButtonWatch", "ButtonLoadADS", ConstDefine::SpinRV);
        auto* icon = GetItem<Image>("Root/ButtonGroup/ButtonWatch/Icon");
        // Without ads the button keeps the icon it was laid out with.
        if (icon && AdSubSystem::Instance().HasAds()) icon->sprite = "UICommonAtlas/icon_video";
        EventDispatcher::Instance().AddEventListener(
            "DIAMOND_CHANGED", Bound(this, [this](const BaseEvent&) { ShowDiamonds(); }));
    }

    // Opened with a 1 it looks for a jackpot that the player doesn't have yet.
    void OnOpenWindow(const Args& objs) override {
        // Must come before ShowFields, which asks for the current wheel. Opened without the 1, as
        // on the way back from the shop, the window keeps the wheel found last.
        if (objs.Get(0, 0) == 1) AdSubSystem::Instance().RefreshSpinJumpDepth();
        ShowFields();
        ShowDiamonds();
        PlaySound("sfx_spin_open");
    }

    // Hands over a prize whose show was cut short. If the routine has taken it already, nothing is
    // left to give.
    void OnCloseWindow(bool) override { AdSubSystem::Instance().TakeSpinPrize(); }

    // ---- What there is to win ----

    void ShowFields() {
        const SpinDataJson* spin = AdSubSystem::Instance().GetCurSpin();
        // No wheel for this player: there is nothing to show, so the window goes.
        if (!spin) return CloseWindowWithinUIMgr(true);
        int field = 0;
        for (const int id : spin->Rewards()) {
            const SpinRewardDataJson* row = AdDataConfigManager::Instance().GetSpinReward(id);
            SceneObject* item = Field(field++);
            // This also brings back a field that ShowTile has hidden, as GoOn comes through here
            // after a turn. A reward without a row leaves its field empty, and the others keep
            // their places.
            CommonUtils::SetVisible(item, row);
            if (!row || !item) continue;
            // Asks for the prize as it stands now, so a set completed by the last turn shows its
            // fallback from here on.
            const auto prize = AdSubSystem::Instance().GetSpinPrize(*row);
            UIUtils::SetAtlasImage(GetItem<Image>("Icon", item), prize.atlas, prize.icon);
            SetText("Text", WheelPrize::AmountText(prize), item);
            // The number has already been raised, so 1 means the first field, the jackpot.
            if (field == 1) ShowSet(*row);
        }
        UpdateSpinRVBtn();
    }

    SceneObject* Field(int field) const {
        return GetItem("Root/MiddleGroup/SpinnerGroup/Spinners/Item" + std::to_string(field));
    }

    // How much of the jackpot's tiles the player has.
    void ShowSet(const SpinRewardDataJson& jackpot) {
        const bool isSet = jackpot.Own().type == SpinRewardType::FullTile;
        const SceneObject* button = GetItem("Root/LeftButtonGroup/ButtonNewTile");
        CommonUtils::SetVisible(GetItem("Root/LeftButtonGroup/ButtonNewTile"), isSet);
        // 0 says that the jackpot isn't a set of tiles. It is set before the return, so that no
        // set of an earlier wheel stays behind.
        set_ = isSet ? jackpot.reward_id : 0;
        if (!isSet || !button) return;
        const auto& inventory = InventorySubSystem::Instance();
        UIUtils::SetImage(GetItem("Icon", button), inventory.GetTilePic(set_));
        if (auto* slider = GetItem<Slider>("Slider", button)) slider->Set(inventory.GetTileProgress(set_));
        SetText("Slider/Text", inventory.GetTileProgressText(set_), button);
    }

    void OnNewTileClicked() {
        const TileDataJson* row = HomeDataConfigManager::Instance().GetTileGroupData(set_);
        // The name of the preview and the set are copied, because the callback runs when this
        // window is closing. Without a row or a preview the wheel just closes.
        CloseWindowWithinUIMgr(true, [preview = row ? row->spinPreview : "", set = set_] {
            if (!preview.empty()) UIManager::Instance().OpenWindow(preview, Args{set});
        });
    }

    void ShowDiamonds() {
        SetText("DiamondButton/Root/CountText", std::to_string(DiamondModel::Instance().DiamondNumber()));
    }

    // ---- Turning it ----

    void UpdateSpinRVBtn() {
        // Where a video turns it a second time instead, one comes up once a prize is there.
        const bool isAgain = AdDataConfigManager::Instance().UseReRollSpin();
        auto& ads = AdSubSystem::Instance();
        // Asking for the state can begin a new round, so the countdown below ends by itself: the
        // first look after the pause finds turns again and shows the video button.
        const SpinRVState state = ads.GetSpinRVState();
        const bool isUsedUp = state == SpinRVState::UsedUp;
        VideoButton::Offer(GetItem("Root/ButtonGroup"), !isAgain && !isUsedUp);
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup/ButtonWatchADS"), !isAgain && isUsedUp);
        if (isAgain) return;
        // The price is hidden in one case only: without ads, while a turn is ready.
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup/ButtonBuy"),
                                ads.HasAds() || state != SpinRVState::Ready);
        // ShowFields and taps lead here too, not just the timer. Stopping the old look first keeps
        // it at one timer instead of one more with each call.
        looking_.Stop();
        if (!isUsedUp) return;
        SetText("Root/ButtonGroup/ButtonWatchADS/WatchCount/Text", ads.GetSpinRVLeftCDTimeText());
        // Looks again after a second, as long as the turns are used up.
        looking_ = Start(CommonUtils::DelayWork(1, Bound(this, &UISpinnerController::UpdateSpinRVBtn)));
    }

    void OnBuySpinClicked() {
        if (isVideoAsked_) return;  // It is about to cover the wheel.
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN_CLICK, "0");
        const int price = AdDataConfigManager::Instance().GlobalData().Spin_Once_Diamond;
        // The diamonds are only compared here; TurnSpin takes them. Having exactly the price is
        // enough.
        if (DiamondModel::Instance().DiamondNumber() >= price) return TurnTo(Draw(SpinType::Diamonds));
        // The shop opens once the wheel has closed, and ComeBack opens the wheel again afterwards.
        CloseWindowWithinUIMgr(true, [] { PurchaseSubSystem::Instance().OpenShopPanel(ComeBack); });
    }

    // A player who hasn't bought any diamonds finds over the wheel where some cost a video, unless he has
    // been there today.
    static void ComeBack(bool hasBought) {
        UIManager::Instance().OpenWindow(UINameConst::UISpin);
        auto& ads = AdSubSystem::Instance();
        if (hasBought) return;
        const bool isMarket = ads.IsRVMarketOpen();
        // The market goes first: while it is open the shop isn't considered, even if the market
        // has had its turn today.
        if (isMarket ? ads.Time2PopUpRVMarket() : ads.IsRVShopOpen() && ads.Time2PopUpRVShop())
            UIManager::Instance().OpenWindow(isMarket ? UINameConst::UIRVMarket : UINameConst::UIRVShop);
    }
    void OnReloadWindow() override { ShowDiamonds(); }

    void OnWatchRV() {
        // The state may have changed since the button was drawn, so it is asked again, and the
        // buttons are put right instead.
        if (AdSubSystem::Instance().GetSpinRVState() != SpinRVState::Ready) return UpdateSpinRVBtn();
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN_CLICK, "1");
        isVideoAsked_ = true;
        const auto field = std::make_shared<int>(-1);
        // Whether there is something to show is read from the field, not from the argument: it
        // stays -1 if no turn was made, be it for want of a video or of a wheel.
        const auto show = [this, field](bool) {
            isVideoAsked_ = false;
            if (*field < 0)
                UpdateSpinRVBtn();
            else
                TurnTo(*field);
        };
        // The turn is made in the second callback, which uses only the shared number. So it
        // depends on nothing in this window, while showing it does.
        AdSubSystem::Instance().PlayRV(ConstDefine::SpinRV, Bound(this, show),
                                       [field] { *field = Draw(SpinType::Video); });
    }

    static int Draw(SpinType type) {
        const int field = AdSubSystem::Instance().TurnSpin(type);
        // A turn that didn't come about, with -1, isn't reported.
        if (field >= 0)
            MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN_DO_SPIN, std::to_string(int(type)));
        return field;
    }

    // Until the player has seen what it brings.
    bool IsTurning() const {
        const auto& windows = UIManager::Instance();
        // The routine may end while the window with the prize is still open, so the windows count
        // as well. Otherwise a late turn would start behind them.
        return turning_.IsRunning() || windows.GetOpenedWindowByPath(UINameConst::UIGetReward) ||
               windows.GetOpenedWindowByPath(UINameConst::UIJackPot);
    }

    void TurnTo(int field, bool isSecond = false) {
        if (field < 0) return;
        // The field is only parked, as its prize is already in the saved data. GoOn starts it when
        // the present show is over.
        if (IsTurning()) return void(next_ = field);  // A video has come late.
        ShowDiamonds();
        turning_ = Start(ShowTurn(field, isSecond));
    }

    Routine ShowTurn(int field, bool isSecond) {
        auto& ads = AdSubSystem::Instance();
        // Read before the first wait: a video that comes late makes a turn of its own meanwhile
        // and puts another prize in this place.
        const auto prize = ads.WaitingSpinPrize();
        // The group of buttons has to exist, as it is used without a check. Being a local of the
        // routine, the hold lasts through the shows awaited below as well.
        const Rest rest(*GetItem("Root/ButtonGroup"));
        TouchMaskHold quiet = TouchMaskHold::Take(20);
        PlayState("Spin");
        PlaySound("sfx_spin_spin");
        co_await Seconds(secondsToBlur);
        // The wheel is set to its field at 1.5 seconds, and the animation then has 9 more to run
        // out.
        if (SceneObject* wheel = GetItem("Root/MiddleGroup/SpinnerGroup"))
            wheel->SetTurn(degreesOfField * float(field));
        co_await Seconds(secondsOfTurn - secondsToBlur);
        quiet.Release();
        // A second turn is offered once at most, and not after a jackpot. It also needs a video
        // that can be played now, or the player would get an offer he can't accept.
        const bool canTurnAgain = !isSecond && field != 0 &&
                                  AdDataConfigManager::Instance().UseReRollSpin() &&
                                  ads.CanPlayRV(ConstDefine::SpinRV);
        // A turn that waits has handed it over already; its own prize is the one that is left.
        if (!canTurnAgain && next_ < 0) ads.TakeSpinPrize();
        // Without a prize there is nothing to present, but the wheel still has to go back to its
        // idle state.
        if (!prize) co_return GoOn();
        // With a second turn on offer the tile isn't in the inventory yet, so its picture must be
        // that of the next tile rather than the last one received.
        const ResData entry = WheelPrize::Entry(*prize, !canTurnAgain);
        if (field == 0)
            co_await ShowJackpot(*prize);
        else if (prize->type == SpinRewardType::SingleTile)
            co_await ShowTile(entry, field);
        else
            PlaySound("sfx_spin_commongift");
        // The jackpot is left out here, because ShowJackpot has already seen to its own way back
        // to GoOn.
        if (canTurnAgain)
            OfferSecondTurn(entry);
        else if (field != 0)
            HandOver(entry);
    }

    Routine ShowJackpot(SpinRewardDataJson::Prize prize) {
        TouchMaskHold quiet = TouchMaskHold::Take();
        PlaySound("sfx_spin_jackpot1");
        CommonUtils::SetVisible(GetItem("Root/SuperWin"), true);
        co_await Seconds(secondsOfJackpot);
        quiet.Release();
        CommonUtils::SetVisible(GetItem("Root/SuperWin"), false);
        // The wheel makes room for the jackpot window; GoOn shows it again.
        CommonUtils::SetVisible(GetItem("Root"), false);
        const Callback<> goOn = Bound(this, &UISpinnerController::GoOn);
        // 0 if something else has taken the place of a set that was complete. The window then
        // shows a plain reward.
        const int set = prize.type == SpinRewardType::FullTile ? prize.id : 0;
        if (set) PlaySound("sfx_spin_jackpot2");
        // If the window doesn't open, nobody would call back, and the wheel would stay hidden. So
        // GoOn is called directly.
        if (!UIManager::Instance().OpenWindow(UINameConst::UIJackPot,
                                              Args{WheelPrize::Entry(prize), set, goOn}))
            GoOn();
    }

    // The tile comes out of its field.
    Routine ShowTile(ResData tile, int field) {
        TouchMaskHold quiet = TouchMaskHold::Take();
        PlaySound("sfx_spin_preciousgift");
        // The field stays hidden after this routine, until ShowFields makes it visible again.
        CommonUtils::SetVisible(Field(field), false);
        UIUtils::SetImage(GetItem("Root/SurperSingle/SingleGroup/Icon"), tile.sprite);
        CommonUtils::SetVisible(GetItem("Root/SurperSingle"), true);
        co_await Seconds(secondsOfTile);
        CommonUtils::SetVisible(GetItem("Root/SurperSingle"), false);
    }

    void HandOver(const ResData& prize) {
        // ShowTurn has seen to the taking before this, so the window only shows the prize.
        auto* window = UIGetRewardController::ShowGiven({prize}, Bound(this, &UISpinnerController::GoOn));
        if (window) window->ShowEffect();
    }

    // Until the player takes the prize it waits, and a second turn puts another one in its place.
    void OfferSecondTurn(const ResData& prize) {
        const Callback<int> answer = Bound(this, [this](int secondField) {
            // A field of 0 or more means that the second turn has already replaced the waiting
            // prize. That one is taken at the end of its own show, so nothing may be taken here.
            if (secondField < 0) AdSubSystem::Instance().TakeSpinPrize();
            GoOn();
            // After GoOn, which puts the wheel back to idle and would otherwise stop the new spin.
            // With -1 this does nothing.
            TurnTo(secondField, true);
        });
        // If the offer can't be shown, it counts as declined, so the player still gets his first
        // prize.
        if (!UIManager::Instance().OpenWindow(UINameConst::UISpinAdReward, Args{prize, answer})) answer(-1);
    }

    void GoOn() {
        CommonUtils::SetVisible(GetItem("Root"), true);
        PlayState("Loop");
        ShowFields();
        Touch::LetLook();  // A price may have come up.
        ShowDiamonds();
        // The field is cleared before TurnTo sees it, since TurnTo may park it there again.
        // Without a waiting turn it passes -1, which is ignored.
        TurnTo(std::exchange(next_, -1));
    }

    void PlayState(const char* state) {
        if (auto* wheel = GetItem<Animator>("Root/MiddleGroup")) wheel->Play(state);
    }

    RoutineHandle turning_, looking_;
    int set_ = 0;    // Of tiles: the jackpot.
    int next_ = -1;  // The field of a turn that waits.
    bool isVideoAsked_ = false;
};
REGISTER_WINDOW(UISpinnerController);

}  // namespace
