/*
 * Picks one of two levels from the device's processor and memory and applies it at start: frame
 * rate, anti-aliasing and atlases.
 */
#include "game/start/QualitySubSystem.h"

#include "assets/ResourcesManager.h"
#include "engine/system/Machine.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"
#include "util/spare/RenderTextureFactory.h"

namespace {

// Below these a device counts as slow.
constexpr int smallestMegahertz = 1250;
constexpr int smallestMegabytes = 1200;

// What the levels mean, in their order.
constexpr struct {
    // Indexed by int(level), so the rows have to keep the order of QualityLevel: MobileHigh is 4
    // and finds 60 frames and 2.
    const char* name;
    int frameRate;
    int antiAliasing;
} levels[] = {{"VeryLow", 30, 0}, {"Low", 30, 0},        {"Medium", 30, 0},
              {"High", 40, 1},    {"MobileHigh", 60, 2}, {"Ultra", 100, 2}};

}  // namespace

QualitySubSystem::QualityLevel QualitySubSystem::LevelFor(int megahertz, int megabytes) {
    // Zero is unknown and doesn't count against a device: 0 and 0 give MobileHigh, 0 and 1199 give
    // Medium, and so does 1249 with any memory.
    const bool isSlow = megahertz > 0 && megahertz < smallestMegahertz;
    const bool isSmall = megabytes > 0 && megabytes < smallestMegabytes;
    return isSlow || isSmall ? QualityLevel::Medium : QualityLevel::MobileHigh;
}

void QualitySubSystem::AutoApply() {
    const QualityLevel level = LevelFor(Machine::ProcessorMegahertz(), Machine::MemoryMegabytes());
    // The atlases are chosen here; ApplyLevel alone leaves them as they are.
    ResourcesManager::Instance().UseSDAtlas(level == QualityLevel::Medium);
    ApplyLevel(level);
}

void QualitySubSystem::ApplyLevel(QualityLevel level) {
    const auto& [name, frameRate, antiAliasing] = levels[int(level)];
    DebugUtil::Log("{0}.Init, set quality level [{1}]", "QualitySubSystem", name);
    Program::SetTargetFrameRate(frameRate);
    RenderTextureFactory::Instance().SetAntiAliasing(antiAliasing);
}
