// Fontconfig keeps what it has read of the system's fonts to the end of the process, out of sight of the leak
// check.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
