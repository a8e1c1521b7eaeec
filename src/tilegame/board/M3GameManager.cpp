/*
 * Ties the board to its scene, to the notices of the game and to the player's taps. Creation sets
 * the shared instance and dresses the scene; the start subscribes the handlers and then waits for
 * the display in a routine. During play, a touch is turned into a tile, and Select offers that
 * tile to the board, which alone decides whether it moves. The guide's taps go through Select too,
 * so they have the same effects as a finger. PlaceToTouch goes the other way, from a tile's number
 * to a point on the screen.
 */
#include "tilegame/board/M3GameManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/ui/Touch.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/victory/AfterWin.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3ItemView.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

REGISTER_COMPONENT(M3GameManager);

void M3GameManager::Created() {
    instance_ = this;
    InitLevelBG();
    InitSkin();
}

void M3GameManager::Started() {
    for (const auto& [key, handler] : Handlers())
        EventDispatcher::Instance().AddEvent(key, Bound(this, handler));
    Start(AwaitDisplay());
}

// The check doesn't hang on GameUpdate, which rests while the level is paused, so a new window
// shape is noticed then, too.
void M3GameManager::LateFrame() { CheckResChanged(); }

// ---- What it hears ----

const std::vector<std::pair<const char*, M3GameManager::Handler>>& M3GameManager::Handlers() {
    // Started subscribes whatever stands here, so a further notice needs just its pair in this
    // table.
    static const std::vector<std::pair<const char*, Handler>> handlers = {
        {M3GameEvent::M3_PLAY_NEXT_LEVEL, &M3GameManager::OnPlayNextLevel},
        {M3GameEvent::M3_REPLAY_CURR_LEVEL, &M3GameManager::OnReplayCurrLevel},
        {M3GameEvent::M3_ITEM_DROP_STARTED, &M3GameManager::OnItemDropStarted},
        {M3GameEvent::M3_ITEM_BACK_FINISHED, &M3GameManager::OnItemBackFinished},
        {M3GameEvent::M3_ITEM_BEGIN_CRASH, &M3GameManager::OnItemBeginCrash},
        {M3GameEvent::M3_ITEM_CRASH, &M3GameManager::OnItemCrash},
        {M3GameEvent::M3_GAME_VICTORY, &M3GameManager::OnVictory},
        {M3GameEvent::M3_BACK_STEP, &M3GameManager::OnBackStep},
        {M3GameEvent::M3_AUTO_MATCH, &M3GameManager::OnAutoMatch},
        {M3GameEvent::M3_REFRESH_CURR_LEVEL, &M3GameManager::OnRefreshCurrLevel},
        {M3GameEvent::UI_CHANGE_SKIN_THEME, &M3GameManager::OnChangeSkinTheme}};
    return handlers;
}

void M3GameManager::OnPlayNextLevel(const BaseEvent&) {
    CommonUtils::FillNextGameLevel(false);
    PlayLevel();
}

void M3GameManager::OnReplayCurrLevel(const BaseEvent&) {
    CleanLevel();
    CreateLevel(true);
}

void M3GameManager::OnVictory(const BaseEvent&) {
    LevelWindow::OpenThen(UINameConst::UIGameSuccess, AfterWin::Begin);
}

// ---- Taps ----

void M3GameManager::GameUpdate(float deltaTime) {
    if (!isPlaying_) return;
    // Taps come before hints: a move sets the hint time back to 0 before this frame is added, so a
    // hint that was about to come is put off.
    SelectItem();
    UpdateHint(deltaTime);
}

// Seat, sound and the first step of the flight follow in this very frame.
void M3GameManager::SelectItem() {
    if (m_Input_.HasInput()) Select(CheckTouchItem(m_Input_.CurInput));
}

void M3GameManager::Select(M3Item* tile) {
    // No tile and a tile that the board refuses both end as a negative seat. Then the clock isn't
    // started, and the wait for a hint goes on.
    const int seat = tile ? board_.Tap(*tile) : -1;
    if (seat < 0) return;
    StartCountDown = true;
    ResetHintTime();
    // Seats count from 0 and notes from 1: seat 2 plays btn_click_3. Places beyond the last seat
    // repeat the highest note.
    const int note = std::min(seat + 1, M3GameCollectionBanner::Seats);
    PlaySound(fmt::format("btn_click_{}", note));
}

// If the board finds no such tile, Select gets null and does nothing.
void M3GameManager::ManualClickItem(int id) { Select(board_.Find(id)); }

M3Item* M3GameManager::CheckTouchItem(Vec2 screen) const {
    const SceneObject* touched = Touch::OutlineAt(screen, m_LayerRootTr->layer);
    const auto* view = touched ? touched->Get<M3ItemView>() : nullptr;
    return view ? view->Item() : nullptr;
}

std::optional<Vec2> M3GameManager::PlaceToTouch(int id) const {
    const M3Item* tile = isPlaying_ && m_Input_.IsAsked() ? board_.Find(id) : nullptr;
    if (!tile || !tile->CanSelect() || board_.Banner().WillOverflow()) return {};
    const Vec2 place = m_GameCamera->ToScreen(ViewOf(*tile).Owner().Position());
    // The middle of an open tile may still lie under something else. The same test that real taps
    // go through must find this very tile there, or no place is given.
    if (CheckTouchItem(place) != tile || !Touch::Counts(place)) return {};
    return place;
}
