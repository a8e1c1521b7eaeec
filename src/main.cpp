#include <fmt/format.h>

#include <cstdlib>
#include <stdexcept>

#include "config/ConfigurationController.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "network/DeviceHelper.h"
#include "util/RijndaelManager.h"

int main(int count, char** arguments) {
    Options::Register("--version", "says which one it is", [] {
        fmt::print("rovanti {}\n", DeviceHelper::GetAppVersion());
        std::exit(0);
    });
    return Program::Run({arguments + 1, arguments + count}, "rovanti", [] {
        // Settings that are no good show now, before anything is stored with their key.
        ConfigurationController::Instance();
        RijndaelManager::Instance();
        // What the first picture shows is decoded while the window opens.
        for (const char* atlas : {"SkyAtlas", "TitleAtlas", "LoadingAtlas"}) Atlases::Load(atlas);
        if (!Scenes::Load("Start")) throw std::runtime_error("the starter pack has no first scene");
    });
}
