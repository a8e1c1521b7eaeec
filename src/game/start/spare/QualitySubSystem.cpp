/*
 * Tells whether the main camera's picture is dark all over, judged by a small snapshot. Without a
 * camera or a picture the answer is no.
 */
#include "game/start/QualitySubSystem.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "util/CameraManager.h"

bool QualitySubSystem::Check() {
    const Camera* camera = CameraManager::MainCamera();
    const auto picture = camera ? camera->Snapshot(20, 20) : nullptr;
    if (!picture) return false;
    constexpr std::uint8_t dark = 25;  // Of 255.
    const Pixels pixels = picture->Read();
    // Every fourth byte is alpha and doesn't count. A colour value of 25 still passes as dark, and
    // a single 26 ends the search.
    for (std::size_t i = 0; i < pixels.rgba.size(); ++i)
        if (i % 4 != 3 && pixels.rgba[i] > dark) return false;
    return true;
}
