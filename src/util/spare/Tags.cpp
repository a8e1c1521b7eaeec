/*
 * Keeps a tag in a component known only here, so other code asks through Has, which compares
 * exactly.
 */
#include "util/spare/Tags.h"

#include "engine/objects/SceneObject.h"

namespace {

// The mark of its node.
class Tag : public Component {
public:
    std::string tag;
    FIELDS(Tag, tag)
};
REGISTER_COMPONENT(Tag);

}  // namespace

bool Tags::Has(const SceneObject& object, std::string_view tag) {
    const Tag* mark = object.Get<Tag>();
    return mark && mark->tag == tag;
}
