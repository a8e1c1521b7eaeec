#include <cstdio>

#include "Pack.h"
#include "Sources.h"

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("usage: packer CONTENT PACK\n", stderr);
        return 2;
    }
    try {
        Pack(arguments[1], arguments[2]);
    } catch (const Refused& refused) {
        for (const std::string& line : refused.lines) std::fprintf(stderr, "%s\n", line.c_str());
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
