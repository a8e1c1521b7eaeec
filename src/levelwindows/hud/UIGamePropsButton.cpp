/*
 * Runs one prop's button: it shows the lock or the number left, and uses the prop when tapped.
 * Until SetData names the prop, ShowState leaves the display as it is. ShowState works out from
 * the level and the prop's table row whether the prop is locked and how many uses are free, and
 * the tap, the number and the gift at a level's start rest on these two values. A use goes from
 * OnClick through GuideUse to the game, which calls OnUsed back. m_LastCount holds the amount last
 * shown, so that a gain can be held back until ShowAdd presents it.
 */
#include "levelwindows/hud/UIGamePropsButton.h"

#include <algorithm>

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "scenes/SceneStates.h"
#include "storage/CappedSum.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "storage/resources/UserDataModel.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/Props.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/PlayEnd.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(UIGamePropsButton);

constexpr float effectTime = 2;

// A player who was already further than its first level when a prop came gets so many of them.
constexpr int latecomersGift = 3;

// On the level that presents a prop, so many cost nothing each time: enough to learn what it does, too few to
// win.
constexpr int firstOnes = 3;

// While hardly any tile is left, a fetched triple isn't worth a balloon.
constexpr std::size_t fewTiles = 3;

// Null for a prop without a row in the table, which the callers check.
const BoostDataJson* Row(int prop) { return MainDataConfigManager::Instance().GetBoost(prop); }

}  // namespace

void UIGamePropsButton::Created() {
    if (Button* button = Owner().Get<Button>()) button->tapped.Add(Bound(this, &UIGamePropsButton::OnClick));
    auto& events = EventDispatcher::Instance();
    events.AddEvent("global_BagChanged", Bound(this, &UIGamePropsButton::OnBagChanged));
    events.AddEvent(M3GameEvent::M3_LEVEL_ENTER, Bound(this, &UIGamePropsButton::OnLevelEnter));
    events.AddEvent(M3GameEvent::M3_LEVEL_START, Bound(this, &UIGamePropsButton::OnLevelStart));
}

void UIGamePropsButton::SetData(int propId, Callback<> onUsed) {
    m_PropId = propId;
    m_OnClickAction = std::move(onUsed);
    ShowState();
}

void UIGamePropsButton::Shown() {
    // The button can be shown before SetData has given it a prop.
    if (m_PropId) ShowState();
}

// ---- What it shows ----

// Decided for each level anew: the one that presents the prop may be reached without leaving the scene.
void UIGamePropsButton::ShowState() {
    const BoostDataJson* boost = m_PropId ? Row(m_PropId) : nullptr;
    if (!boost) return;
    const int level = InGameLevelSubSystem::Instance().GetCurLevelCount();
    const Prop* prop = FindProp(m_PropId);
    // The prop carries a pointer to its own counter within the level's data, so one line reads the
    // right number for any prop. A prop that isn't found counts as unused.
    const int used = prop ? LevelDataModel::Instance().LevelRuntime().*prop->count : 0;
    // Free uses exist only on the very level that presents the prop. If that is level 5, one use
    // there leaves 2 free and four leave 0, not -1. On level 6 there are none.
    m_FreeCount = level == boost->unlockLevel ? std::max(firstOnes - used, 0) : 0;
    // The level alone doesn't lock it: a prop that has been unlocked once stays open even on a
    // lower level.
    m_IsLocked = level < boost->unlockLevel &&
                 M3GameManager::GetBoostUnlockState(m_PropId) != BoostUnlockState::UnLocked;
    CommonUtils::SetVisible(Owner().Find("LockGroup"), m_IsLocked);
    CommonUtils::SetVisible(Owner().Find("PropsCount"), !m_IsLocked);
    CommonUtils::SetVisible(Owner().Find("vfx_kuosan"), m_FreeCount > 0);
    SetText("LockGroup/Text", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                  "&key.UI_game_prop_level", std::to_string(boost->unlockLevel)));
    ShowCount();
}

void UIGamePropsButton::ShowCount() {
    m_LastCount = UserDataModel::Instance().GetResourceAmount(m_PropId);
    // Free uses hide the player's own stock while they last. With neither, a "+" stands in place
    // of a 0.
    const int count = m_FreeCount > 0 ? m_FreeCount : m_LastCount;
    SetText("PropsCount/CountTxt", count < 1 ? "+" : std::to_string(count));
}

// A number that grows waits for its feast.
void UIGamePropsButton::OnBagChanged(const BaseEvent& event) {
    const auto& change = dynamic_cast<const EventData&>(event).Integers;
    // The event carries the resource and its new amount. With 2 on show, a change to 1 appears at
    // once, while a change to 5 is left for ShowAdd.
    if (change.size() > 1 && change[0] == m_PropId && change[1] <= m_LastCount) ShowCount();
}

void UIGamePropsButton::ShowAdd() {
    // Has to be read before ShowCount, which overwrites it. From 2 to 5 the added text says "3".
    const int before = m_LastCount;
    ShowCount();
    SetText("PropsCount/AddText", std::to_string(CappedDifference(m_LastCount, before)));
    if (m_LastCount > before) Owner().Get<Animator>()->Play("AddText");
    Flash("vfx_ObtainLight");
}

void UIGamePropsButton::Sway() {
    // A hint at a prop that the player can't use yet would only confuse, so a locked one keeps
    // still.
    if (M3GameManager::GetBoostUnlockState(m_PropId) != BoostUnlockState::UnLocked) return;
    if (auto* icon = Owner().GetAt<Animator>("PropsIcon")) icon->Play("Sway");
}

void UIGamePropsButton::Flash(const char* effect) {
    const SceneObject* original = Owner().Find(effect);
    if (!original) return;
    // Each flash is a copy with its own end, so two in quick succession don't cut each other
    // short.
    SceneObject& copy = original->Clone(&Owner());
    copy.SetActive(true);
    copy.DestroyAfter(effectTime);
}

void UIGamePropsButton::SetText(const char* label, const std::string& text) {
    if (auto* found = Owner().GetAt<LocalizeRichText>(label)) found->SetText(text);
}

// ---- A prop is new ----

static bool IsPlainLevel() {
    const auto& level = LevelDataModel::Instance();
    return level.CurLevelType() == LevelType::Normal && !level.IsTrain();
}

void UIGamePropsButton::OnLevelStart(const BaseEvent&) {
    // Comes first, because the checks below read the lock and the free uses of this level.
    ShowState();
    if (!m_PropId || !Row(m_PropId) || m_IsLocked) return;
    const BoostUnlockState state = M3GameManager::GetBoostUnlockState(m_PropId);
    // Still locking, yet with no free uses, means that the presenting level was missed. If the
    // prop comes at level 5 and the player is at 12, he is late; at level 5 itself he has 3 free
    // ones and isn't.
    const bool isLate = state == BoostUnlockState::Locking && m_FreeCount == 0;
    // Leaving here keeps the state at Locking, so the next level's start tries again.
    if (isLate && !IsPlainLevel()) return;  // The gift waits for a level in which nothing else is special.

    if (state == BoostUnlockState::Locking) M3GameManager::UnlockBoost(m_PropId);
    // Tests the state read before UnlockBoost, so a prop unlocked on the line above is still
    // presented.
    if (state != BoostUnlockState::UnLocked) M3GameManager::PresentBoostUnlock(m_PropId);
    if (isLate) GiveToLatecomer();
    if (isLate || m_FreeCount > 0)
        GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::UnlockBoost, {m_PropId});
}

void UIGamePropsButton::GiveToLatecomer() {
    UserData::Instance().Give(
        {RewardOf(m_PropId, latecomersGift)},
        {.reason = BiEventRovanti::ITEM_CHANGE_REASON_GAMEINIT,
         .data1 = std::to_string(InGameLevelSubSystem::Instance().GetPassedLevelCount()),
         .data2 = std::to_string(LevelDataModel::Instance().CurrLevelID()),
         .isPlayed = false});
    // OnBagChanged holds back a number that grows, so the gift has to be shown from here.
    ShowCount();
}

// ---- Using it ----

void UIGamePropsButton::OnClick() {
    // These checks are for the player's finger only. The guide calls GuideUse directly.
    if (m_IsLocked || SceneFsmTileGame::Instance().Pause() || PlayEnd::Instance().IsNear()) return;
    GuideUse();
}

void UIGamePropsButton::GuideUse() {
    PlaySound("sfx_smalllight");
    // The last argument tells whether this use is a free one, and is decided before the use
    // changes the count.
    M3GameHelper::UseGameProp(m_PropId, Bound(this, &UIGamePropsButton::OnUsed), m_FreeCount > 0);
}

void UIGamePropsButton::OnUsed() {
    // Counts the free uses anew from the level's counter, so the next tap knows whether it still
    // costs nothing.
    ShowState();
    m_OnClickAction();
    Flash("vfx_UseLight");
    const M3GameManager* board = M3GameManager::Instance();
    // With 3 tiles left the answer is no, with 6 it is yes. Without a board it is no as well.
    const bool isWorthIt = board && board->Board().LeftItems().size() > fewTiles;
    if (ResourceId(m_PropId) != ResourceId::RESOURCE_ITEM_MATCH_ID || !isWorthIt) return;
    // The score for the balloon is the prop's cost from its table row, and without a row there is
    // none.
    if (const BoostDataJson* boost = Row(m_PropId))
        InGameLevelSubSystem::Instance().PlayGainBalloonScore(boost->costAmount,
                                                              BalloonScoreObject::MatchItem);
}
