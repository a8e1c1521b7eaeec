// What the rules ask the stage for, and what is reported back to them.

#include <fmt/format.h>

#include <algorithm>

#include "assets/ResourcesManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "tilegame/board/FirstLevelsFunnel.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

// A revived tile flies back so slowly that one can follow it.
static constexpr float ReviveSpeed = 25;

// Triples within so many seconds climb a scale.
static constexpr float QuickTriples = 2;

// ---- To a seat ----

void M3GameManager::FlyToSeat(M3Item& item, int seat) {
    ViewOf(item).DropTo(seats_[seat], [this, &item] { board_.TileLanded(item); });
    Tell(M3GameEvent::M3_ITEM_DROP_STARTED, &item);
}

void M3GameManager::MoveToSeat(M3Item& item, int seat) { ViewOf(item).SlideTo(seats_[seat]); }

void M3GameManager::Refresh(M3Item& item) { ViewOf(item).RefreshView(); }

void M3GameManager::RefreshTailEffect() {
    for (const auto& tile : items_) tile->GenTailEffect();
}

void M3GameManager::OnItemDropStarted(const BaseEvent& event) {
    if (const auto* tile = TilesOf<M3Item*>(event)) board_.TileLeft(**tile);
    LevelDataModel::Instance().RecordCollectionBannerLength(int(board_.Banner().Items().size()));
}

// ---- Back to the board ----

void M3GameManager::FlyToBoard(M3Item& item, bool slowly) {
    M3ItemView& view = ViewOf(item);
    if (slowly) view.SetSpeed(ReviveSpeed, ReviveSpeed);
    view.BackTo([this, &item] { Tell(M3GameEvent::M3_ITEM_BACK_FINISHED, &item); });
}

void M3GameManager::OnItemBackFinished(const BaseEvent& event) {
    const auto* tile = TilesOf<M3Item*>(event);
    if (!tile) return;
    board_.TileReturned(**tile);
    // A flash where it has come down, so that one sees it again among the others.
    if (SceneObject* flash = ShowOver(**tile, "Flash")) flash->DestroyAfter(0.5f);
}

SceneObject* M3GameManager::ShowOver(const M3Item& item, const char* state) {
    SceneObject* copy =
        ResourcesManager::Instance().LoadTemplate(M3Const::M3_ITEM_APPEAR_PATH, m_LayerRootTr.Get());
    if (!copy) return nullptr;
    const M3ItemView& view = ViewOf(item);
    const float front = -float(board_.Layers().size()) - 1;
    copy->SetPosition({view.Owner().Position().XY(), front});
    if (auto* icon = copy->GetAt<SpriteRenderer>("Icon")) icon->sprite = view.m_ItemIcon->sprite;
    if (auto* animator = copy->Get<Animator>()) animator->Play(state);
    return copy;
}

// ---- Three alike ----

void M3GameManager::TripleVanishes(const M3Triple& triple) {
    for (const M3Item* item : triple) ViewOf(*item).TweenHide(ViewOf(*triple[1]));
    PlayTriad(board_.Banner().SeatOf(*triple[0]).value_or(0));
    Tell(M3GameEvent::M3_ITEM_BEGIN_CRASH, triple);
    Start(Vanish(triple));
}

// The chord follows from where they lie; one quick triple after another climbs higher.
void M3GameManager::PlayTriad(int seat) {
    const double now = Clock::RealTime();
    const bool isQuick = now - std::exchange(lastTriple_, now) < QuickTriples;
    const int triad = isQuick ? std::max(seat + 1, lastTriad_ + 1) : seat + 1;
    lastTriad_ = std::min(triad, M3GameCollectionBanner::Seats);
    PlaySound(fmt::format("sfx_eliminate_{}", lastTriad_));
}

Routine M3GameManager::Vanish(M3Triple triple) {
    co_await RealSeconds(MainDataConfigManager::Instance().GlobalConfig().HideTime());
    board_.TripleVanished(triple);
}

void M3GameManager::TripleGone(const M3Triple& triple, bool) { Tell(M3GameEvent::M3_ITEM_CRASH, triple); }

void M3GameManager::OnItemCrash(const BaseEvent& event) {
    if (!TilesOf<M3Triple>(event) || LevelDataModel::Instance().IsOver()) return;
    FirstLevelsFunnel::Cleared(InGameLevelSubSystem::Instance().GetCurLevelCount(), board_.TileCrashCount());
    if (!board_.IsCleared()) return InGameLevelSubSystem::Instance().TileCrash();
    if (isFirstOfTwo_) return ReLayout();
    // The last two triples may go together, but the level is won once.
    if (std::exchange(isPlaying_, false)) LevelDataModel::Instance().GameVictory();
}

// ---- The row is full ----

void M3GameManager::RowFull() {
    isPlaying_ = false;
    ShadeRow(true);
    Start(OfferRevive());
}

// When it happens for the first time, the guide leads the player through his revive. However that ends, a row
// that is still full gets its offer.
Routine M3GameManager::OfferRevive() {
    constexpr int firstFullRow = 1101;
    auto& level = LevelDataModel::Instance();
    const int revives = level.LevelRuntime().ResurrectTimes;
    auto& guide = GuideSubSystem::Instance();
    if (level.IsMain() && guide.TriggerGuide(GuideTriggerType::ComplexWriteInCode, {firstFullRow})) {
        co_await While([&] { return guide.CurGuideTrigger() == firstFullRow && !level.IsOver(); });
        if (guide.CurGuideTrigger() == firstFullRow) guide.HideGuide();
    }
    const bool isOffered = level.LevelRuntime().ResurrectTimes > revives ||
                           UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIResurrect);
    if (!isOffered) level.GameResurrect();
}

void M3GameManager::ShadeRow(bool isGrey) {
    for (const M3Item* item : board_.Banner().Items()) ViewOf(*item).ShowMask(isGrey);
}

// ---- Notices about tiles ----

void M3GameManager::Tell(const char* key, std::any tiles) {
    auto event = std::make_shared<M3TileEvent>();
    event->Board = board_.Number();
    event->Data = std::move(tiles);
    EventDispatcher::Instance().DispatchEvent(key, event);
}

template <class T>
const T* M3GameManager::TilesOf(const BaseEvent& event) const {
    const auto& notice = dynamic_cast<const M3TileEvent&>(event);
    return notice.Board == board_.Number() ? std::any_cast<T>(&notice.Data) : nullptr;
}
