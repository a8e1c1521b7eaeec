#include <stdexcept>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

int main(int count, char** arguments) {
    return Program::Run({arguments + 1, arguments + count}, "rovanti", [] {
        if (!Scenes::Load("Start")) throw std::runtime_error("the starter pack has no first scene");
    });
}
