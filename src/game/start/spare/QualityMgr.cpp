/*
 * Two components judge the device by its processor and memory, and tell the ResourcesManager
 * whether to use the small atlases. For a weak device QualityMgr also draws a smaller picture,
 * while QualityManager halves the frame rate.
 */
#include "game/start/spare/QualityMgr.h"

#include <cmath>

#include "assets/ResourcesManager.h"
#include "engine/draw/Camera.h"
#include "engine/system/Machine.h"
#include "engine/system/Program.h"
#include "engine/system/WindowPlace.h"
#include "game/start/QualitySubSystem.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(QualityMgr);
REGISTER_COMPONENT(QualityManager);

bool IsWeak() {
    // Only Medium counts as weak here; for another level the device keeps its full quality.
    const auto level = QualitySubSystem::LevelFor(Machine::ProcessorMegahertz(), Machine::MemoryMegabytes());
    return level == QualitySubSystem::QualityLevel::Medium;
}

}  // namespace

void QualityMgr::MatchQuality() {
    IsSDTexture = IsWeak();
    if (IsSDTexture) SetDesignContentScale(956, 538);
    ResourcesManager::Instance().UseSDAtlas(IsSDTexture);
}

void QualityMgr::SetDesignContentScale(int designWidth, int designHeight) {
    // The size is worked out once. A screen of 2000 by 1000 has the shape 2, wider than 956 by
    // 538, so the height stays 538 and the width becomes 1076, then 1077 by the step below. The
    // next call makes it 1076 again.
    if (scaleWidth_ == 0) {
        const Vec2 screen = Screen::Size();
        const float shape = screen.x / screen.y;
        const bool isWider = float(designWidth) / float(designHeight) > shape;
        const int width = isWider ? designWidth : int(shape * float(designHeight));
        // Nothing is stored here, so a later call works the size out afresh.
        if (float(width) >= screen.x) return;
        scaleWidth_ = width;
        scaleHeight_ = isWider ? int(float(designWidth) / shape) : designHeight;
    }
    // A display that is asked for the size that it has already does nothing; one pixel makes it look again.
    scaleWidth_ += scaleWidth_ % 2 == 0 ? 1 : -1;
    WindowPlace::SetFullScreen({float(scaleWidth_), float(scaleHeight_)});
}

void QualityManager::MatchQuality() {
    IsSDTexture_ = IsWeak();
    if (IsSDTexture_)
        DebugUtil::LogWarning("a weak device: it gets the small atlases, and 30 frames a second");
    Program::SetTargetFrameRate(IsSDTexture_ ? 30 : 60);
    ResourcesManager::Instance().UseSDAtlas(IsSDTexture_);
}
