#include "engine/draw/RendererState.h"

// What the debug build's leak check should overlook. Fontconfig keeps what it has read of the system's fonts
// to the end of the process, out of the check's sight. Graphics drivers do the same, and are unloaded before
// the check could name them: runs that draw with one aren't checked.
#if __has_feature(address_sanitizer)
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
extern "C" int __lsan_is_turned_off() { return RendererState::Instance().hasDriver; }
#endif
