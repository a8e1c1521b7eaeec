/*
 * Shows how far the download of rooms has come, or a button that starts it. A routine begun on
 * opening refreshes the view every second until the window closes. A tap starts the download and
 * refreshes at once; without a network the window closes instead and a notice is handed on as the
 * callback.
 */
#include "config/localization/LocalizationManager.h"
#include "engine/ui/Slider.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "network/DeviceHelper.h"
#include "ui/UIWindow.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// New rooms on their way to the player: how far they are, or the button that sends for them.
class UIDownLoadingController : public UIWindowController {
    void PrivateAwake() override {
        m_LoadingProgress_ = GetItem("Root/Middle/LoadSlider");
        m_DownloadBtn_ =
            BindEvent("Root/Middle/DownLoadButton", Bound(this, &UIDownLoadingController::OnDownloadClicked));
        BindWayOut("Root/CloseButton");
        // The person is optional: a template without this item gets no figure.
        if (SceneObject* person = GetItem("Root/Middle/Person"))
            CommonUtils::CreateSpineNpcAt(*person, ConstDefine::NeighbourNpcID, "idle", false);
    }

    void OnOpenWindow(const Args&) override { watching_ = Start(Watch()); }
    void OnCloseWindow(bool) override { watching_.Stop(); }

    Routine Watch() {
        while (true) {
            UpdateDownloadState();
            co_await Seconds(1);
        }
    }

    void UpdateDownloadState() {
        const auto& updates = ResourceUpdateSubSystem::Instance();
        const bool isUnderWay = updates.IsDownloadingRoomRes();
        // A running download comes first, so the button appears only when nothing is under way and
        // something is left to fetch. When neither holds, the slider stays visible and stands
        // full, at 1.
        const bool isAsked = !isUnderWay && updates.HasRoomResToDownLoad();
        CommonUtils::SetVisible(m_DownloadBtn_.Get(), isAsked);
        CommonUtils::SetVisible(m_LoadingProgress_.Get(), !isAsked);
        // While the button is shown the slider is hidden, so its value and text can wait.
        if (isAsked || !m_LoadingProgress_) return;
        if (Slider* slider = m_LoadingProgress_->Get<Slider>())
            slider->Set(isUnderWay ? updates.GetDownloadProcess() : 1);
        const std::string words =
            isUnderWay ? LocalizationManager::Instance().GetLocalizedString("&key.UI_common_downloading")
                       : "";
        SetText("ProgressText", words + updates.GetDownloadProcessString(), m_LoadingProgress_.Get());
    }

    void OnDownloadClicked() {
        // Asked before the download is started, so that without a network none is begun.
        if (DeviceHelper::GetNetworkStatus() == DeviceHelper::NetworkStatus::NoNetwork)
            return CloseWindowWithinUIMgr(true, TellNoInternet);
        ResourceUpdateSubSystem::Instance().DownloadRoomRes();
        // Doesn't wait for the next round of Watch, which can be a second away.
        UpdateDownloadState();
    }

    static void TellNoInternet() {
        const auto& texts = LocalizationManager::Instance();
        CommonUtils::OpenCommonConfirmWindow(
            {.TitleText = "UI_panel_small_title_notice_text",
             .DescString = texts.GetLocalizedString("&key.UI_no_internet_tips"),
             .CancelButtonText = texts.GetLocalizedString("&key.UI_button_ok")});
    }

    Ref<SceneObject> m_LoadingProgress_, m_DownloadBtn_;
    RoutineHandle watching_;
};
REGISTER_WINDOW(UIDownLoadingController);

}  // namespace
