// Moves the camera of the scene: what lies beside the picture, and how the room looks from closer.

#include <imgui/imgui.h>

#include <cmath>
#include <optional>

#include "debug/panel/DebugPanel.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "util/CameraManager.h"

namespace {

// As it was before anybody touched it.
struct Kept {
    explicit Kept(Camera& camera)
        : camera(&camera),
          at(camera.Owner().LocalPosition()),
          size(camera.size),
          isActive(camera.Owner().IsActiveSelf()),
          isEnabled(camera.IsEnabled()) {}

    void PutBack() const {
        if (!camera) return;
        camera->Owner().SetLocalPosition(at);
        camera->size = size;
        camera->SetEnabled(isEnabled);
        camera->Owner().SetActive(isActive);
    }

    Ref<Camera> camera;
    Vec3 at;
    float size;
    bool isActive, isEnabled;
};
std::optional<Kept> kept;

// In units of the stage; `closer` above 0 makes things larger.
void Move(Vec2 by, float closer) {
    Camera* camera = CameraManager::MainCamera();
    if (!camera) return;
    if (!kept || kept->camera != camera) kept.emplace(*camera);
    camera->Owner().SetActive(true);
    camera->SetEnabled(true);
    camera->Owner().SetLocalPosition(camera->Owner().LocalPosition() + Vec3(by, 0));
    camera->size *= std::exp(-closer);
}

void PutBack() {
    if (kept) kept->PutBack();
    kept.reset();
}

// Goes on for as long as it is held.
void Button(const char* name, Vec2 direction, float closer = 0) {
    ImGui::Button(name, {ImGui::GetFontSize() * 5, 0});
    if (!ImGui::IsItemActive()) return;
    DebugPanel::Do([=] { Move(direction * Clock::RealFrameTime(), closer * Clock::RealFrameTime()); });
}

const DebugPage page{"Camera", [] {
                         Button("Left", {-1, 0});
                         ImGui::SameLine();
                         Button("Right", {1, 0});
                         ImGui::SameLine();
                         Button("Up", {0, 1});
                         ImGui::SameLine();
                         Button("Down", {0, -1});
                         Button("Closer", {}, 1);
                         ImGui::SameLine();
                         Button("Away", {}, -1);
                         ImGui::SameLine();
                         if (ImGui::Button("Put back")) DebugPanel::Do(PutBack);
                     }};

}  // namespace
