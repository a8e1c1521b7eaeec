#include "game/start/SDKEventsHandler.h"

#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "core/timers/DelayAction.h"
#include "engine/data/Preferences.h"
#include "engine/system/Machine.h"
#include "engine/time/Clock.h"
#include "game/home/StateInHome.h"
#include "game/scenes/Attention.h"
#include "game/scenes/SceneFsm.h"
#include "game/scenes/TovelingDataUtils.h"
#include "plugins/DeepLinkModel.h"
#include "storage/StorageManager.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIChooseProgressController.h"
#include "ui/popups/UIMsgBoxController.h"
#include "ui/settings/SetModel.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(SDKEventsHandler);

SceneType Place() {
    return SceneFsm::HasInstance() ? SceneFsm::Instance().GetCurrSceneType() : SceneType::Non;
}

// The home is made anew from what is saved now.
void StartOver() {
    SceneFsm::Instance().ClientInited = false;
    TovelingDataUtils::Instance().BackToLogin();
}

// Whether the player has something to answer already.
bool IsAsking() {
    return UIChooseProgressController::IsOpenWindow() || NoticeController::IsLockSystemBack() ||
           UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox);
}

bool HasGift() { return DeepLinkModel::HasInstance() && DeepLinkModel::Instance().HasNews(); }

std::string FullDiskText() {
    return LocalizationManager::Instance().GetLocalizedString("&key.UI_storage_full_notice_text");
}

// A notice that leads nowhere but to the title.
void TellAndStartOver(const char* text, bool isOnTop) {
    CommonUtils::OpenCommonConfirmWindow(
        {.DescString = LocalizationManager::Instance().GetLocalizedString(text),
         .OKCallback = StartOver,
         .HasCloseButton = false,
         .IsLockSystemBack = true,
         .IsHighSortingOrder = isOnTop});
}

}  // namespace

void SDKEventsHandler::Created() {
    instance_ = this;
    Owner().KeepAcrossScenes();
    auto& events = EventManager::Instance();
    events.Subscribe<AccountLoginOtherDeviceEvent>(
        Bound(this, [this](const AccountLoginOtherDeviceEvent&) { isElsewhere_ = true; }));
    events.Subscribe<DeepLinkEvent>(
        Bound(this, [](const DeepLinkEvent& link) { DeepLinkModel::Instance().OnWorking(link); }));
    events.Subscribe<ProfileReplacedEvent>(Bound(this, &SDKEventsHandler::OnProfileReplaced));
    events.Subscribe<DownloadFileEvent>(Bound(this, &SDKEventsHandler::OnDownloadFile));
    events.Subscribe<ConfirmWindowEvent>(
        Bound(this, [this](const ConfirmWindowEvent& event) { Note(event.UiData.DescString); }));
}

// On the title there is nothing to say of another device: the next tap on play logs in anew.
void SDKEventsHandler::Frame() {
    NoteFullDisk();
    if (Place() == SceneType::Login) {
        isElsewhere_ = false;
        if (UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILogin)) AskForProgress();
        if (Attention::HasNotes() && Attention::IsFree()) Attention::ShowNote();
    }
    const bool hasNews = HasNews() || ((HasGift() || Attention::HasNotes()) && !IsAsking());
    if (Place() != SceneType::Home || !hasNews || Clock::RealTime() < nextLook_) return;
    nextLook_ = Clock::RealTime() + 1;
    if (StateInHome::Instance().MayPopUp()) StateInHome::Instance().ExternalCheck();
}

bool SDKEventsHandler::HasNews() const {
    return !IsAsking() && (isElsewhere_ || StorageManager::Instance().ServerProgress() || !note_.empty());
}

bool SDKEventsHandler::Tell() {
    if (!instance_ || !instance_->HasNews()) return false;
    if (instance_->isElsewhere_)
        instance_->TellOfOtherDevice();
    else if (StorageManager::Instance().ServerProgress())
        instance_->AskForProgress();
    else
        instance_->ShowNote();
    return true;
}

void SDKEventsHandler::TellOfOtherDevice() {
    isElsewhere_ = false;
    TellAndStartOver("&key.UI_errmsg_duplicate_login_native", false);
}

void SDKEventsHandler::AskForProgress() {
    const auto progress = StorageManager::Instance().ServerProgress();
    if (!progress || UIChooseProgressController::IsOpenWindow()) return;
    Global::HideUIWaiting();
    auto* window = dynamic_cast<UIChooseProgressController*>(
        UIManager::Instance().OpenTovelingWindow(UINameConst::UIChooseProgress));
    if (window) window->SetData(progress);
}

// Whoever has chosen it himself needs no notice, and is led to the title by his choice.
void SDKEventsHandler::OnProfileReplaced(const ProfileReplacedEvent& event) {
    DebugUtil::Log("profile replaced by server");
    LocalizationManager::Instance().MatchLanguage();
    SetModel::Instance().Init();
    if (Place() != SceneType::Home || UIChooseProgressController::IsOpenWindow()) {
        if (SceneFsm::HasInstance()) SceneFsm::Instance().ClientInited = false;
    } else if (event.clear) {
        StartOver();
    } else {
        TellAndStartOver("&key.UI_profile_force_use_server_profile_desc", true);
    }
}

// It is tried again all the time, so he hears of it once, and when he leaves.
void SDKEventsHandler::NoteFullDisk() {
    constexpr double patience = 3;  // Seconds.
    const bool isFull = Preferences::SecondsRefused() > patience;
    if (isFull == isDiskFull_ || Place() == SceneType::Loading) return;
    isDiskFull_ = isFull;
    if (isFull) Note(FullDiskText());
}

// The game's window has gone by now. What is still to be written is tried once more when he has read this.
void SDKEventsHandler::Quitting() {
    StorageManager::Instance().SaveToLocal();
    Preferences::Flush();
    if (Preferences::SecondsRefused() == 0) return;
    const auto& texts = LocalizationManager::Instance();
    Machine::Tell(texts.GetLocalizedString("&key.UI_panel_small_title_notice_text"), FullDiskText());
}

// A full disk stops one file after the other, several times each: he hears of it once.
void SDKEventsHandler::OnDownloadFile(const DownloadFileEvent& event) {
    if (event.stage == "DiskFullException") Note(FullDiskText());
    if (event.stage != "finish") return;
    DebugUtil::Log("GameEventDownloadFinish: {0}", event.name);
    DelayAction::Debounce("DownloadFinish", 1000,
                          [] { EventDispatcher::Instance().DispatchEvent("DOWNLOAD_FINISH"); });
}

// The loading screen says it by itself.
void SDKEventsHandler::Note(const std::string& words) {
    if (Place() != SceneType::Loading) note_ = words;
}

void SDKEventsHandler::ShowNote() {
    const Callback<> read = Bound(this, [this] { note_.clear(); });
    UIMsgBoxController::Popup(
        {.content = note_,
         .txtOk = LocalizationManager::Instance().GetLocalizedString("&key.UI_button_ok"),
         .onButtonOk = read,
         .onButtonCancel = read});
}
