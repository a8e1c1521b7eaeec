#include <cstdio>
#include <exception>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

int main(int count, char** arguments) {
    try {
        Options options = Options::Parse({arguments + 1, arguments + count});
        options.game = "rovanti";
        return Program::Run(options, [] { Scenes::Load("Scenes/Title"); });
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
