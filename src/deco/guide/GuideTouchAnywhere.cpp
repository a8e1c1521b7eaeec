/*
 * Registers the component whose taps all count as inside.
 */
#include "deco/guide/GuideTouchAnywhere.h"

REGISTER_COMPONENT(GuideTouchAnywhere);
