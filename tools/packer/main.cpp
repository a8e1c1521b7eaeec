/*
 * Runs the packer from the command line: hands its arguments to Pack, with an empty text for a
 * third one left out, and exits with 2 for a wrong number of arguments or 1 when packing throws.
 */
#include <cstdio>

#include "Pack.h"
#include "Sources.h"

int main(int count, char** arguments) {
    if (count != 3 && count != 4) {
        std::fputs("usage: packer CONTENT PACK [SERVER]\n", stderr);
        return 2;
    }
    try {
        // The build leaves the list of components beside this program.
        const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        packer::Pack(arguments[1], arguments[2], folder / "components.json", count == 4 ? arguments[3] : "");
    } catch (const packer::Refused& refused) {
        for (const std::string& line : refused.lines) std::fprintf(stderr, "%s\n", line.c_str());
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
