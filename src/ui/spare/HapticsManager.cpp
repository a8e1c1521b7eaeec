/*
 * Imitates a phone's vibration by shaking the root of the windows sideways. Vibrate and Haptics
 * turn their input into a pattern of timed pulses, and Play starts it as a routine if Active and
 * isAvailable are both set. Init sets Active and takes isAvailable from LocalServices; Release
 * clears only the latter.
 */
#include "ui/spare/HapticsManager.h"

#include <map>
#include <utility>
#include <vector>

#include "config/ConfigurationController.h"
#include "engine/time/Clock.h"
#include "framework/RoutineManager.h"
#include "ui/UIRoot.h"

namespace {

struct Pulse {
    int milliseconds;
    int strength;  // Up to 255.
};
using Pattern = std::vector<Pulse>;

// The pattern comes by value because the routine outlives the call that starts it.
Routine Tremble(Pattern pattern) {
    constexpr float furthest = 8;
    const Ref<SceneObject> windows = UIRoot::Instance().mRoot;
    for (const auto& [milliseconds, strength] : pattern) {
        const double end = Clock::RealTime() + milliseconds / 1000.0;
        // Strength 255 moves the windows by 8, 120 by about 3.8, and the side changes with each
        // step. Strength 0 moves nothing and so makes the pause between two pulses.
        for (float way = furthest * float(strength) / 255; windows && Clock::RealTime() < end; way = -way) {
            // The shift is added and later taken away, not set from a stored position, so that
            // other movement of the root in between isn't lost.
            windows->SetLocalPosition(windows->LocalPosition() + Vec3(way, 0));
            co_await NextFrame();
            if (windows) windows->SetLocalPosition(windows->LocalPosition() - Vec3(way, 0));
        }
    }
}

bool isAvailable = false;

void Play(Pattern pattern) {
    // Asked only at the start: a pattern that already runs goes on to its end after Release.
    if (HapticsManager::Active && isAvailable)
        RoutineManager::Instance().StartRoutine(Tremble(std::move(pattern)));
}

}  // namespace

void HapticsManager::Init() {
    Active = true;
    isAvailable = ConfigurationController::Instance().LocalServices;
}
void HapticsManager::Release() { isAvailable = false; }
bool HapticsManager::IsHapticsSupported() { return isAvailable; }

void HapticsManager::Vibrate(int milliseconds) { Play({{milliseconds, 255}}); }

void HapticsManager::Haptics(HapticTypes type) {
    static const std::map<HapticTypes, Pattern> patterns = {
        {HapticTypes::Selection, {{20, 40}}},
        {HapticTypes::Success, {{20, 40}, {20, 0}, {80, 255}}},
        {HapticTypes::Warning, {{80, 255}, {20, 0}, {40, 120}}},
        {HapticTypes::Failure, {{40, 120}, {20, 0}, {40, 120}, {20, 0}, {80, 255}, {20, 0}, {20, 40}}},
        {HapticTypes::Light, {{20, 40}}},
        {HapticTypes::Medium, {{40, 120}}},
        {HapticTypes::Heavy, {{80, 255}}}};
    // None has no pattern, so nothing is played for it.
    if (const auto known = patterns.find(type); known != patterns.end()) Play(known->second);
}
