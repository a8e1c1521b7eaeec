/*
 * Common ground for the windows that offer a way on. Opening shows the diamonds and calls
 * ShowButtons, which a window can override with its own choice. InitDialog prepares the warning
 * and stores in speak_ what fills it; AskToStay shows it on the first try to leave, AskAgain at
 * once. Buttons bound through BindChoice check the state of the window at each press.
 */
#include "levelwindows/revive/SecondChanceWindow.h"

#include "activity/ActivitySubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Image.h"
#include "home/formats/HomeTable.h"
#include "levelwindows/PriceOfLosing.h"
#include "network/MirelBI.h"
#include "storage/resources/DiamondModel.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

void SecondChanceWindow::OnOpenWindow(const Args&) {
    SetText("DiamondButton/Root/CountText", std::to_string(DiamondModel::Instance().DiamondNumber()));
    ShowButtons();
}

// ---- The chest ----

static constexpr const char* priceOfGivingUp = "Root/UI/ButtonClose/PriceOfGivingUp";

// An event level is asked first, so its chest gets no host here. When neither branch finds a
// dialog, dialog_ stays empty and the price is shown below the close button instead.
void SecondChanceWindow::InitDialog(const std::string& mood) {
    const auto& level = LevelDataModel::Instance();
    if (level.IsEvent())
        InitEventDialog();
    else if (level.CurLevelChest)
        InitChestDialog(mood);
    SetText(priceOfGivingUp, PriceOfLosing::Now().text);
    CommonUtils::SetVisible(GetItem(priceOfGivingUp), !dialog_);  // He is told once.
}

void SecondChanceWindow::InitChestDialog(const std::string& mood) {
    dialog_ = GetItem("Root/UI/DialogBox");
    // Only stored here: picture and price are read when the dialog appears, so they are as fresh
    // as that moment.
    speak_ = [this](SceneObject& dialog) { ShowChest(dialog); };
    if (SceneObject* people = GetItem("Root/UI/DialogBox/People"))
        host_ = CommonUtils::CreateSpineNpcAt(*people, ConstDefine::HostNpcID, mood, false);
}

void SecondChanceWindow::InitEventDialog() {
    Activity* event = ActivitySubSystem::Instance().IsActivityChangeInGameReviveDialog();
    SceneObject* root = GetItem("Root/UI");
    SceneObject* decoration = GetItem("Root/Activity");
    if (!event || !root || !decoration) return;
    // If the event gives no dialog, dialog_ is null, and InitDialog shows the price below the
    // button.
    dialog_ = event->GetReviveDialog(*root);
    speak_ = event->GetReviveDialogChangeHandler();
    event->AddActivityDecor4ReviveDialog(*decoration);
}

void SecondChanceWindow::ShowChest(const SceneObject& dialog) const {
    const std::string& picture = LevelDataModel::Instance().CurLevelChest->pic;
    UIUtils::SetAtlasImage(GetItem<Image>("UIBox2/Box/box", &dialog), "UITileAtlas", picture);
    SetText("Text", PriceOfLosing::Now().text, &dialog);
    Report(BiEventRovanti::GAME_EVENT_LOSECHEST);
}

void SecondChanceWindow::AskAgain() {
    // Set before ShowButtons, because overrides read it through IsAskedAgain.
    isAskedAgain_ = true;
    ShowButtons();
    AskToStay();
}

bool SecondChanceWindow::AskToStay() {
    // The dialog is tested before the flag is set: without one the answer is false each time, with
    // one it is true once and false from then on.
    if (!dialog_ || std::exchange(hasWarned_, true)) return false;
    dialog_->SetActive(true);
    if (speak_) speak_(*dialog_);
    if (host_) host_->Play("think");
    return true;
}

// ---- What is left to do ----

int SecondChanceWindow::TriplesLeft() {
    const M3GameManager* board = M3GameManager::Instance();
    // Whole triples only: 9 tiles give 3, 8 give 2. Without a board it is 0.
    return board ? int(board->Board().LeftItems().size()) / 3 : 0;
}

void SecondChanceWindow::Report(BiEventRovanti::GameEventType what) {
    const auto& progression = InGameLevelSubSystem::Instance();
    MirelBI::SendGameEvent(what, progression.GetLevelCountText(),
                           std::to_string(LevelDataModel::Instance().CurrLevelID()),
                           std::to_string(progression.CurLevelGroup()));
}

void SecondChanceWindow::ReportTilesLeft(const std::string& window) {
    const M3GameManager* board = M3GameManager::Instance();
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_LEVEL_LEFT_TILE,
                           std::to_string(LevelDataModel::Instance().CurrLevelID()), window,
                           std::to_string(board ? board->Board().LeftItems().size() : 0));
}

// The tile beside the number has the look that the player has chosen for his levels.
void SecondChanceWindow::ShowTriplesLeft() {
    SetText("Root/UI/Middle/TextCount", std::to_string(TriplesLeft()));
    const SkinDataJson* skin = InventorySubSystem::Instance().CurSkin();
    if (skin && !skin->tile_icon.empty())
        UIUtils::SetAtlasImage(GetItem<Image>("Root/UI/Middle/Icon"), "UITileAtlas", skin->tile_icon);
}

// ---- Ways to go on ----

void SecondChanceWindow::BindChoice(std::string_view path, Callback<> action) {
    // The test runs at the press, not at the binding, so a button bound early still obeys a wait
    // that starts later.
    BindEvent(path, Bound(this, [this, action = std::move(action)] {
                  if (!IsWaiting() && IsWindowOpened()) action();
              }));
}
