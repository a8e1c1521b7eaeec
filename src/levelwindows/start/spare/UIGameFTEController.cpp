#include <fmt/format.h>

#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "ui/popups/UIUtils.h"

namespace {

constexpr int MAX_FTE_FRAME = 40;
constexpr const char* FTE_ATLAS = "FteAtlas";
constexpr float frameTime = 1 / 24.0f;

// What the game is about, for somebody who has never seen it: a picture that moves, until he wants to play.
class UIGameFTEController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("Root/PlayButton", Bound(this, [this] { CloseWindowWithinUIMgr(); }));
        ShowFrame();
    }
    void Frame() override {
        time_ += Clock::FrameTime();
        if (time_ < frameTime) return;
        time_ = 0;
        frame_ = (frame_ + 1) % MAX_FTE_FRAME;
        ShowFrame();
    }
    void ShowFrame() {
        UIUtils::SetAtlasImage(GetItem<Image>("Root/Frame"), FTE_ATLAS, fmt::format("fte_{:02}", frame_ + 1));
    }

    int frame_ = 0;
    float time_ = 0;
};
REGISTER_WINDOW(UIGameFTEController);

}  // namespace
