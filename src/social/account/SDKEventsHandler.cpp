#include "social/account/SDKEventsHandler.h"

#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "core/timers/DelayActionManager.h"
#include "engine/data/Preferences.h"
#include "engine/system/Machine.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "home/visit/StateInHome.h"
#include "scenes/Attention.h"
#include "scenes/SceneFsm.h"
#include "scenes/TovelingDataUtils.h"
#include "social/DeepLinkModel.h"
#include "social/account/SaveProgressController.h"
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

constexpr const char* fullDisk = "&key.UI_storage_full_notice_text";
constexpr const char* device = "device";             // Its disk is full, whoever has noticed it.
constexpr const char* otherDevice = "other device";  // The player has logged in there.

SceneType Place() {
    return SceneFsm::HasInstance() ? SceneFsm::Instance().GetCurrSceneType() : SceneType::Non;
}

// The home is made anew from what is saved now.
void StartOver() {
    SceneFsm::Instance().ClientInited = false;
    TovelingDataUtils::Instance().BackToLogin();
}

bool HasGift() { return DeepLinkModel::HasInstance() && DeepLinkModel::Instance().HasNews(); }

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
    Owner().KeepAcrossScenes();
    auto& events = EventManager::Instance();
    events.Subscribe<AccountLoginOtherDeviceEvent>(Bound(this, [](const AccountLoginOtherDeviceEvent&) {
        Attention::Note(otherDevice, [] {
            TellAndStartOver("&key.UI_errmsg_duplicate_login_native", false);
            return true;
        });
    }));
    events.Subscribe<DeepLinkEvent>(
        Bound(this, [](const DeepLinkEvent& link) { DeepLinkModel::Instance().OnWorking(link); }));
    events.Subscribe<ProfileReplacedEvent>(Bound(this, &SDKEventsHandler::OnProfileReplaced));
    events.Subscribe<DownloadFileEvent>(Bound(this, &SDKEventsHandler::OnDownloadFile));
    events.Subscribe<DiskFullEvent>(Bound(this, [this](const DiskFullEvent&) { Note(fullDisk); }));
    events.Subscribe<AdjustIdUpdatedEvent>(
        Bound(this, [](const AdjustIdUpdatedEvent&) { DebugUtil::Log("adjust id updated"); }));
    events.Subscribe<ConfirmWindowEvent>(
        Bound(this, [this](const ConfirmWindowEvent& event) { Note(event.UiData.DescString); }));
}

// At home all this has its turn among what else there is for the player, unless he is waiting for it. On the
// title there is nothing to say of another device: the next tap on play logs in anew.
void SDKEventsHandler::Frame() {
    NoteFullDisk();
    const bool isOnTitle = Place() == SceneType::Login;
    if (isOnTitle) Attention::ForgetNote(otherDevice);
    if (isOnTitle || SaveProgressController::IsAwaited()) Tell();

    const bool hasNews = Attention::HasNotes() || HasGift() || StorageManager::Instance().ServerProgress();
    if (!hasNews || Clock::RealTime() < nextLook_) return;
    nextLook_ = Clock::RealTime() + 1;
    if (!Attention::IsFree()) return;
    if (isOnTitle)
        Attention::ShowNote();
    else
        StateInHome::Instance().ExternalCheck();
}

bool SDKEventsHandler::Tell() {
    const auto progress = StorageManager::Instance().ServerProgress();
    if (!progress || UIChooseProgressController::IsOpenWindow() || SceneFsm::Instance().IsChanging())
        return false;
    Global::HideUIWaiting();
    auto* window =
        UIManager::Instance().OpenTovelingWindow<UIChooseProgressController>(UINameConst::UIChooseProgress);
    if (window) window->SetData(progress);
    Touch::LetLook();
    return window;
}

// A player who has chosen that himself needs no notice, and is led to the title by his choice.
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

// Saving is tried again all the time, so the player hears of it once, and when he leaves.
void SDKEventsHandler::NoteFullDisk() {
    constexpr double patience = 3;  // Seconds.
    const bool isFull = Preferences::SecondsRefused() > patience;
    if (isFull == isDiskFull_ || Place() == SceneType::Loading) return;
    isDiskFull_ = isFull;
    if (isFull) Note(fullDisk);
}

// The game's window has gone by now. What is still to be written is tried once more after this was read.
void SDKEventsHandler::Quitting() {
    StorageManager::Instance().SaveToLocal();
    Preferences::Flush();
    if (Preferences::SecondsRefused() == 0) return;
    const auto& texts = LocalizationManager::Instance();
    Machine::Tell(texts.GetLocalizedString("&key.UI_panel_small_title_notice_text"),
                  texts.GetLocalizedString(fullDisk));
}

// A full disk stops one file after the other, several times each: he hears of it once. The loading screen
// asks him by itself.
void SDKEventsHandler::OnDownloadFile(const DownloadFileEvent& event) {
    if (event.stage == DownloadFileEvent::DiskFull && Place() != SceneType::Loading) Note(fullDisk);
    if (event.stage != DownloadFileEvent::Finished) return;
    DebugUtil::Log("GameEventDownloadFinish: {0}", event.name);
    DelayActionManager::Instance().DebounceInMainThread(
        "DownloadFinish", 1000, [] { EventDispatcher::Instance().DispatchEvent("DOWNLOAD_FINISH"); });
}

// Words or their key: the player may choose another language before he reads them.
void SDKEventsHandler::Note(const std::string& words) {
    Attention::Note(device, [words] {
        std::string said;
        LocalizationManager::Instance().TryGetLocalizedString(words, said);
        // What has been noted again meanwhile, the player has just read.
        const auto read = [] { Attention::ForgetNote(device); };
        UIMsgBoxController::Popup(
            {.content = said,
             .txtOk = LocalizationManager::Instance().GetLocalizedString("&key.UI_button_ok"),
             .onButtonOk = read,
             .onButtonCancel = read});
        return true;
    });
}
