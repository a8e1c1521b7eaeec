#include "ui/widgets/ButtonLongPress.h"

#include "engine/objects/SceneObject.h"

namespace {

REGISTER_COMPONENT(ButtonLongPress);

}  // namespace
