#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/ui/Button.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/StringUtils.h"

namespace {

// Videos can be watched.
class Videos : public AdSubSystem {
public:
    Videos() { ToGlobal(); }
    ~Videos() override { before_.ToGlobal(); }
    bool CanPlayRV(const std::string&) override { return true; }

private:
    AdSubSystem& before_ = AdSubSystem::Instance();
};

struct View {
    const char* name;
    const char* window;
    std::function<void(UIWindow&)> then = {};  // What the player has done there.
    float seconds = 1;
    bool hasChest = false, hasVideos = false;
};

void Tap(UIWindow& window, const char* button = "") {
    if (auto* tapped = *button ? window.Owner().GetAt<Button>(button) : window.Owner().Get<Button>())
        tapped->Tap();
}

const View views[] = {
    {"success", UINameConst::UIGameSuccess, {}, 1.8f},
    {"coins", UINameConst::UIGameNormalReward},
    {"coins or a video", UINameConst::UIGameNormalReward, {}, 1.2f, false, true},
    {"chest", UINameConst::UIGameOpenBox, {}, 1, true},
    {"chest open", UINameConst::UIGameOpenBox, [](UIWindow& window) { Tap(window); }, 5, true, true},
    {"treasure", UINameConst::UITreasureReward},
    {"video box", UINameConst::UILevelWinRVBox},
    {"revive", UINameConst::UIResurrect},
    {"revive or a video", UINameConst::UIResurrect, {}, 1, false, true},
    {"revive with a chest", UINameConst::UIResurrect,
     [](UIWindow& window) { Tap(window, "Root/UI/ButtonClose"); }, 1, true},
    {"buy a revive", UINameConst::UIBuyReviveItem},
    {"time up", UINameConst::UITimeUp},
    {"time up with a chest", UINameConst::UITimeUp,
     [](UIWindow& window) { Tap(window, "Root/UI/ButtonClose"); }, 1, true},
    {"retry", UINameConst::UIRetry},
    {"retry without energy", UINameConst::UIRetry,
     [](UIWindow& window) {
         window.Owner().Find("Root/UI/ButtonRetry")->SetActive(false);
         window.Owner().Find("Root/UI/DontHaveEnergyGroup")->SetActive(true);
     },
     1, false, true},
};

std::string Wish(const char* name, const char* otherwise) {
    const char* wish = std::getenv(name);
    return wish ? wish : otherwise;
}

Routine Look(std::filesystem::path folder) {
    auto& level = LevelDataModel::Instance();
    DiamondModel::Instance().SetDiamondNumber(120);
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, 2);
    const LevelChestData chest = *HomeDataConfigManager::Instance().GetLevelChest(3);
    level.GameVictory();
    level.Winnings().GiveTreasures(1, CommonUtils::ConvertString2CommonResData("201,120#101,4"));
    level.Winnings().GiveChest(chest);
    co_await Seconds(5);
    UIManager::Instance().CloseAllWindows();

    for (const std::string& language : StringUtils::Split(Wish("PICTURE_LANGUAGES", "en"), ',')) {
        LocalizationManager::Instance().SetCurrentLocale(language);
        for (const View& view : views) {
            const auto videos = view.hasVideos ? std::make_unique<Videos>() : nullptr;
            level.CurLevelChest = view.hasChest ? std::optional(chest) : std::nullopt;
            const Ref<UIWindow> window = UIManager::Instance().OpenWindow(view.window);
            EXPECT_TRUE(window) << view.name;
            if (!window) continue;
            co_await RealSeconds(0.5f);
            if (view.then) view.then(*window);
            co_await RealSeconds(view.seconds);
            EXPECT_TRUE(window) << view.name;
            for (int look = 0; look < 3; ++look) {  // Letters need some frames to be as sharp as they can.
                Renderer::Draw();
                co_await NextFrame();
            }
            Renderer::Draw();
            EXPECT_TRUE(Renderer::SavePicture(folder / fmt::format("{} {}.png", view.name, language)));
            UIManager::Instance().CloseWindow(view.window, true);
            co_await NextFrame();
        }
    }
}

// Pictures of what a player sees at the end of a level, to be looked at: in build/pictures.
// PICTURE_LANGUAGES=de,ru and PICTURE_SIZE=1024x768 give others.
TEST(LevelEndPictures, AreTaken) {
    const std::filesystem::path folder = "build/pictures",
                                data = testing::TempDir() + "pictures" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    std::filesystem::create_directories(data);
    std::ofstream(data / "steps") << "wait 240\nlook\n";
    Steps::Register("look", [&](const std::string&) { return [&] { return Look(folder); }; });
    testing::internal::CaptureStderr();
    const std::vector<std::string> arguments = {"--headless",
                                                "--content",
                                                "build/pack",
                                                "--data",
                                                data,
                                                "--level",
                                                "10001",
                                                "--steps",
                                                data / "steps",
                                                "--size",
                                                Wish("PICTURE_SIZE", "1365x768"),
                                                "--screenshot",
                                                data / "last.png"};
    EXPECT_EQ(Program::Run(arguments, "pictures", [] { Scenes::Load("Start"); }), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    std::filesystem::remove_all(data);
}

}  // namespace
