#include "support/Gallery.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "util/StringUtils.h"

namespace {

const std::filesystem::path folder = "build/pictures";

std::string Wish(const char* name, const char* otherwise) {
    const char* wish = std::getenv(name);
    return wish ? wish : otherwise;
}

// What stands there already would keep the words of the language before it, and what counts down changes them
// within a second.
Routine LookIn(std::string language, std::function<Routine()> look) {
    if (LocalizationManager::Instance().SetCurrentLocale(language)) {
        for (const SceneObject* root : SceneObject::OnStage())
            for (LocalizeRichText* text : root->GetAll<LocalizeRichText>()) text->Shown();
        co_await RealSeconds(1.2f);
    }
    co_await look();
}

void Play(const std::string& steps, const std::vector<std::string>& options) {
    const std::filesystem::path data = testing::TempDir() + "gallery" + std::to_string(getpid());
    std::filesystem::create_directories(data);
    std::ofstream(data / "steps") << steps;
    std::vector<std::string> arguments = {"--headless", "--content", "build/pack",  "--data",
                                          data,         "--steps",   data / "steps"};
    std::ranges::copy(Gallery::Options(data), std::back_inserter(arguments));
    arguments.insert(arguments.end(), options.begin(), options.end());
    testing::internal::CaptureStderr();
    EXPECT_EQ(Program::Run(arguments, "gallery", [] { Scenes::Load("Start"); }), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    std::filesystem::remove_all(data);
}

}  // namespace

std::string Gallery::WayHomeAfter(int wins) {
    return "tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins " + std::to_string(wins) +
           "\nwait 120\ntap UIStory/Root/MaskButton\ntap UIBattlePass/Root/ButtonClose\nwait 200\n";
}

std::filesystem::path Gallery::Take(const std::string& name) {
    const std::string language = LocalizationManager::Instance().GetCurrentLocale();
    // A text is as sharp as it can be once it has rested for twelve looks.
    for (int look = 0; look <= 12; ++look) Renderer::Draw();
    const std::filesystem::path file = folder / (name + " " + language + ".png");
    EXPECT_TRUE(Renderer::SavePicture(file));
    return file;
}

std::vector<std::string> Gallery::Options(const std::filesystem::path& data) {
    std::filesystem::create_directories(folder);
    return {"--size", Wish("PICTURE_SIZE", "1365x768"), "--screenshot", data / "last.png"};
}

void Gallery::Visit(const std::string& steps, const std::function<Routine()>& look,
                    const std::vector<std::string>& options) {
    Steps::Register("look", [&](const std::string& language) {
        return [&look, language] { return LookIn(language, look); };
    });
    // Each time he is a new player: whoever has won something on his walk can't win it again.
    for (const std::string& language : StringUtils::Split(Wish("PICTURE_LANGUAGES", "en"), ','))
        Play(steps + "look " + language + "\n", options);
}
