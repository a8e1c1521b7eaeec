#include "support/Gallery.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "support/PlayedGame.h"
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
    for (const std::string& language : StringUtils::Split(Wish("PICTURE_LANGUAGES", "en"), ',')) {
        PlayedGame game;
        std::vector<std::string> all = Options(game.folder);
        all.insert(all.end(), options.begin(), options.end());
        game.Play(steps + "look " + language + "\n", all);
    }
}
