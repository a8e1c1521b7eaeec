// What most tests include of other makers, on top of what everybody does.
#include <gmock/gmock.h>

#include "../../tools/std.h"
