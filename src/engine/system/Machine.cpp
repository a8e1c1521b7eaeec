/*
 * Asks the kernel's files, the environment, SDL and GLib about the computer, and keeps no state of
 * its own. What touches the desktop first asks whether the program is live, so that a run without
 * a window opens, copies and shows nothing.
 */
#include "engine/system/Machine.h"

#include <SDL_clipboard.h>
#include <SDL_messagebox.h>
#include <SDL_misc.h>
#include <glib.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <fstream>

#include "engine/system/Log.h"
#include "engine/system/Program.h"

namespace {

std::string FirstLine(const char* path) {
    std::string line;
    std::ifstream file(path);
    std::getline(file, line);
    return line;
}

}  // namespace

std::string Machine::SystemName() {
    utsname system{};
    if (uname(&system) != 0) return {};
    return std::string(system.sysname) + " " + system.release;
}

std::string Machine::Model() { return FirstLine("/sys/devices/virtual/dmi/id/product_name"); }

std::string Machine::Processor() {
    std::ifstream file("/proc/cpuinfo");
    // Each core repeats this line, and the first is enough. The name starts two letters on from
    // the colon, behind a space.
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("model name")) return line.substr(line.find(':') + 2);
    return {};
}

int Machine::ProcessorMegahertz() {
    // The file counts in kHz: "4200000" gives 4200. If it can't be read, the empty line becomes 0.
    const std::string kilohertz = FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
    return std::atoi(kilohertz.c_str()) / 1000;
}

int Machine::MemoryMegabytes() {
    const long long pages = sysconf(_SC_PHYS_PAGES), size = sysconf(_SC_PAGE_SIZE);
    // sysconf gives -1 for what it doesn't know. 4194304 pages of 4096 bytes are 16384 MB.
    return pages > 0 ? int(pages * size >> 20) : 0;
}

std::string Machine::Language() {
    // The first one that is set wins, as LC_ALL overrides the others; an empty one counts as
    // unset.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) return value;
    return {};
}

bool Machine::OpenAddress(const std::string& address) {
    constexpr std::array kinds = {"https://", "http://", "mailto:", "market://"};
    if (std::ranges::none_of(kinds, [&](const char* kind) { return address.starts_with(kind); }))
        return false;
    if (Program::IsLive()) return SDL_OpenURL(address.c_str()) == 0;
    Log::Info("opens " + address);
    return true;
}

void Machine::Copy(const std::string& text) {
    if (Program::IsLive()) SDL_SetClipboardText(text.c_str());
}

std::string Machine::Paste() {
    if (!Program::IsLive()) return "";
    char* text = SDL_GetClipboardText();
    const std::string copy = text;
    SDL_free(text);
    return copy;
}

void Machine::Tell(const std::string& title, const std::string& text) {
    if (Program::IsLive())
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_WARNING, title.c_str(), text.c_str(), nullptr);
}

std::string Machine::PicturesFolder() {
    if (!Program::IsLive()) return {};
    const char* folder = g_get_user_special_dir(G_USER_DIRECTORY_PICTURES);
    return folder ? folder : g_get_home_dir();
}
