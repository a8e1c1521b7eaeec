/*
 * Registers the button component; how it reacts to being held is all in its header.
 */
#include "ui/widgets/spare/ButtonLongPress.h"

namespace {

REGISTER_COMPONENT(ButtonLongPress);

}  // namespace
