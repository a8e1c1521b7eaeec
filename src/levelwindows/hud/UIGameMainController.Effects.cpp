// What flies, flashes and calls around the board.

#include "levelwindows/hud/UIGameMainController.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/audio/AudioManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/MirelBI.h"
#include "scenes/SceneStates.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/PlayEnd.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "ui/widgets/CurveAttr.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

constexpr const char* timeTip = "Prefabs/UI/Tile/UIGameMain_time1";
constexpr float timeTipTime = 3, effectTime = 2;

constexpr const char* balloon = "BoxWithBalloon";

// A resource's id is appended to this path, so each counter in the box is a child whose name is
// the number.
constexpr const char* treasures = "Root/LeftGroup/UITarget/TeasureBox/";

// The place in the world that lies under this point of the screen.
Vec3 PlaceOf(const SceneObject& canvas, Vec2 screen) {
    // The point goes from screen pixels into the canvas's own coordinates first, and from there
    // through the canvas's transform into the world.
    return canvas.ToWorld().Apply(ScreenToLocal(canvas, screen));
}

}  // namespace

// ---- Effects from templates ----

SceneObject* UIGameMainController::ShowEffect(const std::string& effect, SceneObject& parent, float seconds) {
    SceneObject* object = ResourcesManager::Instance().LoadTemplate(effect, &parent);
    // A template that can't be loaded gives null, so a caller who wants to place the effect has to
    // check the result.
    if (!object) return nullptr;
    Global::SetLocal(*object);
    // The effect ends its own life. The returned pointer is good for placing it right away, not
    // for keeping.
    object->DestroyAfter(seconds);
    return object;
}

void UIGameMainController::ShowEffectAt(Vec2 place, const std::string& effect) {
    if (SceneObject* object = ShowEffect(effect, Owner(), effectTime))
        object->SetPosition(PlaceOf(Owner(), place));
}

void UIGameMainController::ShowComboEffect(Vec2 place, const std::string& effect, bool isAtTiles) {
    // Only an effect at the tiles uses the place. Any other goes into "TextGroup" and stands where
    // that group is, whatever place was passed.
    if (isAtTiles) return ShowEffectAt(place, effect);
    if (SceneObject* texts = GetItem("TextGroup")) ShowEffect(effect, *texts, effectTime);
}

void UIGameMainController::ShowMergeEffect(Vec2 place, const std::string& effect) {
    ShowEffectAt(place, effect);
}

// What flashes under the finger of a player who has chosen that.
void UIGameMainController::ShowClickEffect() {
    // LateFrame calls this each frame, and a finger counts only while its phase is Up. The return
    // at the end of the loop lets one lifted finger per frame have an effect, even if several are
    // lifted together.
    for (const Finger& finger : Touch::Fingers()) {
        if (finger.phase != Finger::Phase::Up) continue;
        // An id of 0 or less means that no effect has been chosen, and an id without a row in the
        // table shows nothing either.
        const int chosen = InventorySubSystem::Instance().CurTileClickEffectID();
        const auto* effect =
            chosen > 0 ? HomeDataConfigManager::Instance().GetTileEffectData(chosen) : nullptr;
        if (effect) ShowEffectAt(finger.at, TileEffectDataJson::FullEffectPath(effect->res));
        return;
    }
}

// ---- The clock ----

SceneObject* UIGameMainController::GetClockJumpTarget() const {
    // The animator belongs to the clock of the panel that OnLevelEnter picked, so the target moves
    // with the panel. Before a level has been entered there is none.
    return m_FastCrashTimeAni ? m_FastCrashTimeAni->Owner().Find("Icon") : nullptr;
}

void UIGameMainController::ShowFastCrashTip1() {
    if (SceneObject* texts = GetItem("TextGroup")) ShowEffect(timeTip, *texts, timeTipTime);
    if (m_FastCrashTimeAni) m_FastCrashTimeAni->Play("Once");
    PlaySound("sfx_countdown1");
}

void UIGameMainController::ShowFastCrashTip2() {
    // FollowPause and StopTip2Sound do nothing without this flag, so it has to be set together
    // with the sound's id.
    isHurrying_ = true;
    if (m_FastCrashTimeAni) m_FastCrashTimeAni->Play("Loop");
    m_Tip2SoundID = Velmora::AudioManager::Instance().PlaySound("sfx_countdown2");
}

void UIGameMainController::StopTip2Sound() {
    // Taking the flag and clearing it in one step makes a second call harmless: OnCloseWindow can
    // call this whether or not the clock is hurrying.
    if (!std::exchange(isHurrying_, false)) return;
    if (m_FastCrashTimeAni) m_FastCrashTimeAni->Play("New State");
    Velmora::AudioManager::Instance().StopSoundById(std::exchange(m_Tip2SoundID, -1));
}

// ---- The treasure box ----

void UIGameMainController::ResetAllTreasures(const std::vector<int>& resources) {
    SceneObject* box = GetItem("Root/LeftGroup/UITarget/TeasureBox");
    // A level without treasures passes an empty list, which hides the whole box.
    CommonUtils::SetVisible(box, !resources.empty());
    if (!box) return;
    // Everything but the background is switched off first, so counters of the previous level don't
    // linger. With {3, 7} only the children "3" and "7" come back, each at "0".
    for (const auto& counter : box->Children()) counter->SetActive(counter->name == "UIBg");
    for (const int resource : resources) {
        SceneObject* counter = box->Find(std::to_string(resource));
        // A resource for which the box has no counter is passed over, and the others still get
        // theirs.
        if (!counter) continue;
        SetText("Text", "0", counter);
        counter->SetActive(true);
    }
}

// Starts the flight if the counter is on show. If it isn't, nothing flies and no number is
// written, but the callback still runs.
void UIGameMainController::TreasureGot(int resource, float total, Vec2 from, std::function<void()> arrived) {
    const SceneObject* counter = TryGetItem(std::string(treasures) + std::to_string(resource));
    // The next reward waits for this one.
    if (!counter || !counter->IsActive()) return arrived ? arrived() : void();
    Start(FlyTreasure(resource, total, from, std::move(arrived)));
}

// The arguments are taken by value because the routine outlives the call that started it: a
// reference could be dead after the wait. It relies on its caller having found the counter.
Routine UIGameMainController::FlyTreasure(int resource, float total, Vec2 from,
                                          std::function<void()> arrived) {
    const Ref<SceneObject> counter = GetItem(std::string(treasures) + std::to_string(resource));
    const Ref<SceneObject> icon = GetItem("Root/UIFlyIconEffect/Icon");
    SceneObject* end = GetItem("Root/UIFlyIconEffect/ClockEndPoint");
    CurveAttr* curve = icon ? icon->Get<CurveAttr>() : nullptr;
    // Without the end point or the curve the flight is left out, and the steps after this block
    // still write the total and report the arrival.
    if (end && curve) {
        UIUtils::SetImage(icon.Get(), UserData::GetResourceIcon(resource));
        // Both ends are put in place before the curve is started: the end on the counter, the icon
        // where the reward was won.
        end->SetPosition(counter->Position());
        icon->SetPosition(PlaceOf(Owner(), from));
        icon->SetScale(1);
        icon->SetActive(true);
        curve->UpdateOrg();
        curve->DoCurve();
        // The total stays unwritten for the length of the curve, so the number changes when the
        // icon lands and not when it leaves.
        co_await Seconds(curve->Length());
        icon->SetActive(false);
    }
    // This is the overload without a flight, so it doesn't start another one. It comes before the
    // callback, which may begin the next reward.
    TreasureGot(resource, total);
    if (arrived) arrived();
}

void UIGameMainController::TreasureGot(int resource, float total) {
    const SceneObject* counter = TryGetItem(std::string(treasures) + std::to_string(resource));
    if (!counter) return DebugUtil::LogError("Can't find Treasure {0} panel", resource);
    // The fraction is cut off, not rounded: a total of 12.9 shows as "12".
    SetText("Text", std::to_string(int(total)), counter);
}

// ---- The balloon ----

void UIGameMainController::GenBalloon(InGameBalloon& parcel) {
    const auto& level = LevelDataModel::Instance();
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BALLOON_GENERATE, std::to_string(parcel.ID()),
                           std::to_string(level.CurrLevelID()), std::to_string(level.CurLevelRunTime()),
                           InGameLevelSubSystem::Instance().GetLevelCountText());
    // A member sees the other box group and a balloon picture of his own, which goes before the
    // parcel's picture.
    const bool isMember = PurchaseSubSystem::Instance().IsMasterCardUser();
    const SceneObject* object = GetItem(balloon);
    CommonUtils::SetVisible(GetItem("BoxGroup", object), !isMember);
    CommonUtils::SetVisible(GetItem("BoxGroup2", object), isMember);
    // A parcel that names no picture gets the first balloon.
    const std::string own = parcel.BalloonSprite().empty() ? "ui_tile_balloon_01" : parcel.BalloonSprite();
    UIUtils::SetAtlasImage(GetItem<Image>("BalloonGroup/Icon", object), "UITileAtlas",
                           isMember ? "ui_tile_balloon_04" : own);
    SetText("BubbleGroup/Text", parcel.GetLeftTimeString(), object);
    if (m_BalloonAni) m_BalloonAni->Play("BoxWithBalloonDown");
    // The routine of an earlier balloon is stopped before the new one starts, so that two of them
    // don't write the same text.
    balloon_.Stop();
    balloon_ = Start(BalloonHangs());
}

Routine UIGameMainController::BalloonHangs() {
    auto& progression = InGameLevelSubSystem::Instance();
    // When it has come down, it can be seen that it won't stay for ever.
    if (m_BalloonAni) co_await Seconds(m_BalloonAni->Length());
    // The balloon may have gone while it was coming down, so it is asked for again after the wait.
    // The flash is a copy, and the original stays in the window for the next one.
    if (const SceneObject* flash =
            progression.CurActiveBalloon() ? GetItem("BoxWithBalloon/vfx_BoxReward_002") : nullptr) {
        SceneObject& copy = flash->Clone(flash->Parent());
        copy.SetActive(true);
        copy.DestroyAfter(effectTime);
    }
    // The parcel is fetched anew on every round because it can be taken or replaced during the
    // second of waiting. When there is none left, the loop simply ends.
    while (const InGameBalloon* parcel = progression.CurActiveBalloon()) {
        SetText("BoxWithBalloon/BubbleGroup/Text", parcel->GetLeftTimeString());
        // A player who is looking at the parcel can still take it.
        const bool isLookedAt = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIParcel) != nullptr;
        // If time runs out while the parcel's window is open, the loop goes on and looks again
        // each second. The balloon leaves on the first round after that window has closed.
        if (parcel->IsTimeup() && !isLookedAt) {
            progression.BalloonOutOfTime();
            BalloonReset();
            co_return;
        }
        co_await Seconds(1);
    }
}

void UIGameMainController::BalloonReset() {
    if (m_BalloonAni) m_BalloonAni->Play("BoxWithBalloonOutset");
    // Brings back the icon that the "BalloonDown" callback in BindButtons hides.
    CommonUtils::SetVisible(GetItem("Root/LeftGroup/Icon"), true);
}

void UIGameMainController::OnBalloonClick() {
    const InGameBalloon* parcel = InGameLevelSubSystem::Instance().CurActiveBalloon();
    // The routine looks at the time only once a second, so a balloon can still hang there when its
    // time is up. Such a tap is ignored, as is one during a pause.
    if (!parcel || parcel->IsTimeup() || SceneFsmTileGame::Instance().Pause()) return;
    if (PlayEnd::Instance().IsNear()) return;
    UIManager::Instance().OpenWindow(UINameConst::UIParcel);
}
