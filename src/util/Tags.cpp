/*
 * Answers whether an object carries a given word; one without the component carries none.
 */
#include "util/Tags.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"

namespace {

REGISTER_COMPONENT(Tags);

}  // namespace

bool Tags::Has(const SceneObject& object, std::string_view tag) {
    const Tags* own = object.Get<Tags>();
    return own && std::ranges::find(own->tags, tag) != own->tags.end();
}
