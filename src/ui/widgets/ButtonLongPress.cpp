/*
 * Registers ButtonLongPress as a component and does nothing else.
 */
#include "ui/widgets/ButtonLongPress.h"

namespace {

REGISTER_COMPONENT(ButtonLongPress);

}  // namespace
