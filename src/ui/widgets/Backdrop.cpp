#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

namespace {

// A picture behind everything else. It is made larger than usual windows, so that most show a part of it; in
// front of any other it grows until no corner stays empty.
class Backdrop : public Component {
public:
    void Shown() override { Cover(); }
    void LateFrame() override { Cover(); }

private:
    void Cover() {
        const SceneObject* window = Owner().Parent();
        if (!window || !window->Rectangle() || !Owner().Rectangle()) return;
        const Vec2 room = window->Rectangle()->Size(), own = Owner().Rectangle()->Size();
        const float scale = std::max({1.0f, room.x / own.x, room.y / own.y});
        if (Owner().Scale().x != scale) Owner().SetScale(scale);
    }
};
REGISTER_COMPONENT(Backdrop);

}  // namespace
