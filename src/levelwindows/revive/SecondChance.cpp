/*
 * Gives a player who is about to lose a way to go on, whether his seats are full or his clock is
 * at zero, and otherwise takes him to the end. Each offer hands PlayEnd three functions: whether
 * it makes sense, how to show it, and what follows if not. The BackTo functions ask again after a
 * detour. Giving up marks the level as failed; then an event level goes home, and others come to
 * the retry window.
 */
#include "levelwindows/revive/SecondChance.h"

#include "activity/ActivitySubSystem.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "levelwindows/LackOfDiamonds.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "levelwindows/revive/SecondChanceWindow.h"
#include "levelwindows/revive/UITileGameEffectController.h"
#include "network/MirelBI.h"
#include "scenes/ClientMgr.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/PlayEnd.h"
#include "ui/UINameConst.h"
#include "util/ConstDefine.h"

static LevelDataModel& Level() { return LevelDataModel::Instance(); }

static const LevelGlobalJson& Rules() { return M3ConfigManager::Instance().GlobalData(); }

// Where nothing can be bought, an offer that the player can't pay would be an empty one.
static bool HasStore() { return PurchaseSubSystem::Instance().HasStore(); }

static void AskAgain(const char* window, Callback<> giveUp) {
    // The cast gives null when no window of that kind has opened, and then nothing more is asked.
    auto* question = dynamic_cast<SecondChanceWindow*>(LevelWindow::OpenThen(window, std::move(giveUp)));
    if (question) question->AskAgain();
}

// ---- Full seats ----

static bool HasRevive() {
    // One of the three is enough: a revive in the bag, the diamonds for one, or a video that can
    // be played now.
    return UserData::Instance().CanAford(ResourceId::RESOURCE_ITEM_REVIVE_ID, 1) ||
           SecondChance::CanPayRevive() || AdSubSystem::Instance().CanPlayRV(SecondChance::ReviveVideo());
}

// The guide may be about to show the player how it goes.
static bool CanRevive() { return HasRevive() || HasStore() || GuideSubSystem::Instance().IsRunning(); }

static void ShowRevive() { LevelWindow::OpenThen(UINameConst::UIResurrect, SecondChance::GiveUpRow); }

void SecondChance::OfferRevive() { PlayEnd::Instance().Offer({CanRevive, ShowRevive, GiveUpRow}); }

void SecondChance::BackToRevive() {
    // Asks only for what he can use right now. A store alone doesn't count here, or he would be
    // asked again although he has come back with nothing.
    if (HasRevive())
        AskAgain(UINameConst::UIResurrect, GiveUpRow);
    else
        GiveUpRow();
}

std::string SecondChance::ReviveVideo() {
    // An event may bring its own placement. If it names none, the kind of level decides below.
    const std::string events =
        Level().IsEvent() ? ActivitySubSystem::Instance().ChangeReviveADPlacement() : "";
    if (!events.empty()) return events;
    return Level().IsTrain() ? ConstDefine::ActivityRevive : ConstDefine::InGameReviveRV;
}

int SecondChance::RevivePrice() { return MainDataConfigManager::Instance().GlobalConfig().ReviveCost; }

// Exactly the price is enough: at a price of 100, 100 diamonds will do and 99 won't.
bool SecondChance::CanPayRevive() { return DiamondModel::Instance().DiamondNumber() >= RevivePrice(); }

bool SecondChance::PayRevive() {
    return M3GameHelper::PayDiamonds(RevivePrice(), BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_REVIVE);
}

// ---- A clock at zero ----

static bool CanPayTime() {
    return DiamondModel::Instance().DiamondNumber() >= Rules().FastCrashTimeUpDiamond;
}

static bool CanBuyTime() { return CanPayTime() || HasStore(); }

static void ShowTime() { LevelWindow::OpenThen(UINameConst::UITimeUp, SecondChance::GiveUpTime); }

void SecondChance::OfferTime() { PlayEnd::Instance().Offer({CanBuyTime, ShowTime, GiveUpTime}); }

void SecondChance::BackToTime() {
    // As with the revive, having a store isn't enough for a second question.
    if (CanPayTime())
        AskAgain(UINameConst::UITimeUp, GiveUpTime);
    else
        GiveUpTime();
}

void SecondChance::AddTime() {
    // The level may have ended in the meantime, and then neither the offer is accepted nor the
    // clock touched.
    if (Level().IsOver()) return;
    PlayEnd::Instance().Accept();
    // Handed to the effect window as what follows it, so the level stays paused during the flight.
    // The board is fetched only then, as it may have gone.
    const auto goOn = [] {
        Level().GamePause(false);
        M3GameManager* board = M3GameManager::Instance();
        if (board) board->AddFastCrashTime(Rules().FastCrashAddTimeAtTimeUp);
    };
    auto* flight =
        dynamic_cast<UITileGameEffectController*>(LevelWindow::OpenThen(UINameConst::UITileEffect, goOn));
    const UIGameMainController* display = UIGameMainController::Instance();
    if (flight) flight->FlyClock(display ? display->GetClockJumpTarget() : nullptr);
}

void SecondChance::FindDiamonds(Callback<> back) {
    // Only the way to the shop is reported; other ways out of the lack aren't.
    if (LackOfDiamonds::LeadOut("1", std::move(back)) == LackOfDiamonds::Way::Shop)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_RELIVE_SHOP);
}

// ---- The end ----

void SecondChance::GiveUpRow() {
    // Giving up can be reached from more than one place, and the level must fail only once.
    if (Level().IsOver()) return;
    Level().GameFailed();
    if (Level().IsEvent()) return GoHome();
    // An activity may show something first and gets the retry as its next step. If it shows
    // nothing, the retry comes at once.
    if (!ActivitySubSystem::Instance().PopBeforeRetry(OfferRetry)) OfferRetry();
}

void SecondChance::GiveUpTime() {
    if (Level().IsOver()) return;
    Level().GameFailed();
    if (Level().IsEvent())
        GoHome();
    else
        OfferRetry();
}

// Home is what follows when the retry window is left.
void SecondChance::OfferRetry() { LevelWindow::OpenThen(UINameConst::UIRetry, GoHome); }

void SecondChance::Retry() {
    auto data = std::make_shared<EventData>();
    data->Boolean = true;
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_REPLAY_CURR_LEVEL, data);
}

void SecondChance::GoHome() {
    ClientMgr::Instance().BeforeEnterWorld(
        {.UseMiddleTransition = true, .IntPos = ConstDefine::InGameFailUIQuit});
}
