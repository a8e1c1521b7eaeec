#include <algorithm>
#include <vector>

#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "ui/UIWindow.h"

namespace {

constexpr float fadeTime = 0.12f;

// A window that dims what lies behind it. While another one covers it, only its shade stays: the rest would
// shine through, where nobody can read it. It comes back when the other one has gone, unless it goes as well.
class Popup : public Component {
public:
    void LateFrame() override {
        const bool isCovered = IsCovered();
        const auto* window = Owner().Get<UIWindow>();
        if (!isCovered && window && !window->IsWindowOpened()) return;
        const float step = Clock::AnimationTime(true) / fadeTime;
        Fade(std::clamp(seen_ + (isCovered ? -step : step), 0.0f, 1.0f));
    }
    void Hidden() override { Fade(1); }

private:
    bool IsCovered() const {
        const auto& windows = Owner().Parent()->Children();
        const auto own =
            std::ranges::find(windows, &Owner(), [](const auto& window) { return window.get(); });
        return std::any_of(own + 1, windows.end(), [](const auto& window) {
            return window->IsActive() && window->template Get<Popup>();
        });
    }

    void Fade(float seen) {
        if (seen == seen_) return;
        seen_ = seen;
        if (veils_.empty())
            for (const auto& part : Owner().Children())
                if (part->name != "Shade") Veil(*part);
        for (const auto& veil : veils_) {
            if (!veil) continue;
            veil->alpha = seen;
            if (seen == 1) veil->Owner().Remove(*veil);
        }
        if (seen == 1) veils_.clear();
    }

    // Beside the part's own group, which its animations may move meanwhile.
    void Veil(SceneObject& part) {
        part.GetOrAdd<CanvasGroup>();
        veils_.emplace_back(&part.Add<CanvasGroup>());
    }

    float seen_ = 1;
    std::vector<Ref<CanvasGroup>> veils_;
};
REGISTER_COMPONENT(Popup);

}  // namespace
