#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "ui/Global.h"

namespace {

// Lets a text be as large as its place allows, between two sizes.
class BMFontScale : public Component {
public:
    int min_size = 10, max_size = 40;
    FIELDS(BMFontScale, min_size, max_size)

    void Started() override {
        Global::SetLocal(Owner());
        Label* text = Owner().Get<Label>();
        if (!text) return;
        const float own = text->size > 0 ? text->size : TextStyle::Find(text->style).size;
        text->smallest = float(std::max(min_size, 0));
        text->size = std::max(std::min(own, float(max_size)), text->smallest);
    }
};
REGISTER_COMPONENT(BMFontScale);

}  // namespace
