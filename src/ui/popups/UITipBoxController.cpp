#include "ui/popups/UITipBoxController.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Touch.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UITipBoxController);

constexpr float fromTheEdge = 16;  // How far the bubble stays inside the screen.

}  // namespace

void UITipBoxController::Show(const std::string& msg, Callback<> closeCallback) {
    UIManager::Instance().OpenHomeWindow(UINameConst::UITipBox, {msg, std::move(closeCallback)});
}

void UITipBoxController::PrivateAwake() {
    BindWayOut("", Bound(this, [this] { CloseWindowWithinUIMgr(true); }), false);
}

// The bubble goes when the finger is lifted: by then the same tip may have moved to what was tapped next.
void UITipBoxController::Frame() {
    for (const Finger& finger : Touch::Fingers()) {
        if (finger.phase == Finger::Phase::Down) {
            const SceneObject* touched = Touch::ObjectAt(finger.at);
            isLeft_ = !touched || !touched->IsBelow(Owner());
        }
        if (finger.phase == Finger::Phase::Up && isLeft_ && IsWindowOpened())
            return CloseWindowWithinUIMgr(true);
    }
}

void UITipBoxController::OnOpenWindow(const Args& objs) {
    isLeft_ = false;
    if (const auto* text = objs.Get<std::string>(0)) SetText("Input/Image/Text2", *text);
    std::exchange(closeCallback_, objs.Get(1, Callback<>()))();  // Another tip takes its place.
    if (Touch::Fingers().empty()) return;
    const Vec2 finger = CommonUtils::ScreenToCanvasPos(Owner(), Touch::Fingers().front().at);
    PutAt(Owner().ToWorld().Apply(finger));
}

void UITipBoxController::PutAt(Vec3 place) {
    SceneObject* bubble = GetItem("Input/Image");
    if (!bubble) return;
    bubble->Parent()->SetPosition(place);
    Layout::Refresh(*bubble);
    UIRoot::Instance().FitUIPos(*bubble, fromTheEdge, fromTheEdge, fromTheEdge, fromTheEdge);
}
