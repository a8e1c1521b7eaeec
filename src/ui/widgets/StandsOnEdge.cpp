#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"

namespace {

// People are drawn down to their aprons. Whoever stands free beside a window has the lower edge of the screen
// below him, however high the screen is.
class StandsOnEdge : public Component {
public:
    void LateFrame() override {
        const Canvas* screen = Canvas::TopOf(Owner());
        const Vec3 at = Owner().Position();
        if (screen) Owner().SetPosition({at.x, screen->Owner().Rectangle()->WorldArea().y, at.z});
    }
};
REGISTER_COMPONENT(StandsOnEdge);

}  // namespace
