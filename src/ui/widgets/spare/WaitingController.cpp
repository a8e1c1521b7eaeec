#include <utility>

#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

namespace {

constexpr int order = 9;          // Of its canvases: above the game, below notices.
constexpr float speed = -200.0f;  // Degrees a second.

// Another waiting window, which can stay unseen at first: most waits are over before it shows itself.
class WaitingController : public UIWindowController {
    void PrivateAwake() override {
        isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
        spinner_ = GetItem("Image");
        background_ = GetItem<Image>(&Owner());
        if (background_) alpha_ = background_->colour.a;
        for (Canvas* canvas : Owner().GetAll<Canvas>()) canvas->order = order;
    }

    // Opened with the seconds until it gives up, those until it can be seen, and what happens when it has
    // given up.
    void OnOpenWindow(const Args& objs) override {
        timeOut_ = objs.Get(0, 30.0f);
        const float delay = objs.Get(1, 0.0f);
        finished_ = objs.Get(2, Callback<>());
        CommonUtils::SetVisible(spinner_.Get(), false);
        if (background_ && delay > 0) background_->colour.a = 0;
        Start(Appear(delay));
    }

    Routine Appear(float delay) {
        co_await RealSeconds(delay);
        CommonUtils::SetVisible(spinner_.Get(), true);
        if (background_) background_->colour.a = alpha_;
    }

    void Frame() override {
        if (spinner_) spinner_->SetTurn(spinner_->Turn() + speed * Clock::FrameTime());
        timeOut_ -= Clock::FrameTime();
        if (timeOut_ <= 0) CloseWindowWithinUIMgr(false, std::exchange(finished_, {}));
    }

    Ref<SceneObject> spinner_;
    Ref<Image> background_;
    float alpha_ = 1, timeOut_ = 0;
    Callback<> finished_;
};
REGISTER_WINDOW(WaitingController);

}  // namespace
