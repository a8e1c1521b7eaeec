#include "levelwindows/LevelWindow.h"

#include "ads/AdSubSystem.h"
#include "core/timers/TimeScheduler.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"

UIWindow* LevelWindow::OpenThen(const std::string& path, Callback<> next) {
    auto* window = UIManager::Instance().OpenWindow<LevelWindow>(path);
    if (window && window->IsWindowOpened()) {
        window->CloseHandler = std::move(next);
        return window;
    }
    TimeScheduler::NextFrame(std::move(next));
    return nullptr;
}

bool LevelWindow::OnBack() {
    OnCloseClick();
    return true;
}

bool LevelWindow::ShowVideoButton(const std::string& placement, const char* button, const char* word) {
    const bool hasVideo = AdSubSystem::Instance().CanPlayRV(placement);
    hadVideo_ = hadVideo_ || hasVideo;
    const bool isGone = hadVideo_ && !hasVideo;
    CommonUtils::SetVisible(GetItem(button), hasVideo);
    CommonUtils::SetVisible(GetItem(word), isGone);
    looking_.Stop();
    if (isGone) looking_ = Start(CommonUtils::DelayWork(1, Bound(this, [this] { ShowButtons(); })));
    return hadVideo_;
}
