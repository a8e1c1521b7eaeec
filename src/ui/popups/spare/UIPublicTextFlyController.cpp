/*
 * Lets each message rise as a clone of a hidden template. Show opens the window and hands the text
 * to OnPopup, which starts the closing time anew, so the window goes five seconds after the last
 * text.
 */
#include "ui/popups/spare/UIPublicTextFlyController.h"

#include "config/localization/LocalizationManager.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIPublicTextFlyController);

constexpr int mostTexts = 10;
constexpr float stays = 5;  // Seconds after the last text.

}  // namespace

void UIPublicTextFlyController::Show(const std::string& msg) {
    auto* texts = UIManager::Instance().OpenTovelingWindow<UIPublicTextFlyController>(
        "Home/UIPublicTextFly", UIWindowLayer::Effect, UIWindowType::Fixed);
    if (texts) texts->OnPopup(msg);
}

void UIPublicTextFlyController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    template_ = GetItem("Animator");
    CommonUtils::SetVisible(template_.Get(), false);
}

void UIPublicTextFlyController::OnPopup(const std::string& msg) {
    // Nothing lowers count_, so the limit holds for the whole life of the window: an eleventh text
    // is dropped and doesn't prolong the stay.
    if (!template_ || count_ == mostTexts) return;
    ++count_;
    SceneObject& text = template_->Clone(template_->Parent());
    std::string words;
    LocalizationManager::Instance().TryGetLocalizedString(msg, words);
    SetText("Bubble/TxtType", words, &text);
    text.SetActive(true);
    // Otherwise the routine of an earlier text would close the window under the later ones.
    lateClose_.Stop();
    lateClose_ = Start(LateClose());
}

Routine UIPublicTextFlyController::LateClose() {
    co_await Seconds(stays);
    CloseWindowWithinUIMgr(true);
}
