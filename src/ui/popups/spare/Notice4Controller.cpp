/*
 * Fills a notice with a title, a count and a picture, and gives its OK button a callback that runs
 * once. PrivateAwake wires the buttons, SetData brings the content, and closing the window lets
 * the main screen try its show animation.
 */
#include "ui/popups/spare/Notice4Controller.h"

#include "engine/ui/Image.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(Notice4Controller);

}  // namespace

void Notice4Controller::PrivateAwake() {
    const auto close = Bound(this, [this] { CloseWindowWithinUIMgr(true); });
    // The close button is wired but hidden, which leaves OK as the way out that the player sees.
    CommonUtils::SetVisible(BindWayOut("Notice4/close", close), false);
    BindWayOut("Notice4/Button", Bound(this, &Notice4Controller::OnClickOKButton));
}

void Notice4Controller::SetData(const Sprite* iconSprite, int itemNum, const std::string& titleString,
                                Callback<> okCallback) {
    if (okCallback) okCallback_ = std::move(okCallback);
    SetText("Notice4/Title", titleString);
    SetText("Notice4/TextNumber", "×" + std::to_string(itemNum));
    Image* icon = iconSprite ? GetItem<Image>("Notice4/coin") : nullptr;
    if (!icon) return;
    icon->SetSprite(iconSprite);
    icon->SetNativeSize();
}

void Notice4Controller::OnClickOKButton() {
    // The exchange empties the member before the callback runs, so a second tap can't run the same
    // one again.
    Guarded([callback = std::exchange(okCallback_, {})] { callback(); });
    CloseWindowWithinUIMgr(true);
}

void Notice4Controller::OnCloseWindow(bool) { UIMainGroupController::TryAnimShow(); }
