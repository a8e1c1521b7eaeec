#include <fmt/format.h>

#include <functional>
#include <sstream>

#include "activity/pass/BattlePassSubSystem.h"
#include "activity/pass/formats/BattlePassTable.h"
#include "ads/AdSubSystem.h"
#include "debug/Shortcuts.h"
#include "deco/guide/GuideDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Renderer.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"

namespace {

template <class T>
T Read(std::istringstream& words, const char* expected) {
    T value{};
    if (!(words >> value)) throw UsageError(fmt::format("{} is expected", expected));
    return value;
}

Routine Give(int resource, int amount) {
    UserData::Instance().SetRes(ResourceId(resource), amount);
    co_return;
}

// Which lessons there are is known when the game is installed.
Routine SetWins(int wins) {
    co_await Until([] { return !GuideDataConfigManager::Instance().AllGuideSteps().empty(); });
    Shortcuts::SetWins(wins);
}

Routine GiveTiles(int set, int count) {
    InventorySubSystem::Instance().AddTileByTileGroup(count, set, -1,
                                                      BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
    co_return;
}

Routine GiveEffect(int effect) {
    InventorySubSystem::Instance().GiveTileEffect(effect);
    co_return;
}

// Only what they bring the piggy bank.
Routine FeedPig(int chests) {
    while (chests-- > 0) AdSubSystem::Instance().PiggyBankUpdate();
    co_return;
}

// Only what they bring on the season's track.
Routine GetOnInSeason(int wins) {
    BattlePassSubSystem::Instance().ExpSourceActivate(BattlePassExpType::LevelWin, wins);
    co_return;
}

Routine Do(std::function<void()> action) {
    try {
        action();
    } catch (const UsageError& error) {
        Steps::Fail(error.what());
    }
    co_return;
}

Routine OpenOffer(int offer) {
    return Do([=] { Shortcuts::OpenOffer(offer); });
}

Routine OpenWindow(std::string path) {
    constexpr std::string_view events = "Activity/";
    auto& windows = UIManager::Instance();
    const bool isOpen = path.starts_with(events) ? windows.OpenActivityWindow(path.substr(events.size()))
                                                 : windows.OpenWindow(path);
    if (!isOpen) Steps::Fail("there is no window " + path);
    co_return;
}

Routine TakePicture(std::string file) {
    co_await EndOfFrame();
    Renderer::Draw();  // Nobody looks at most frames, so they are left out.
    if (!Renderer::SavePicture(file)) Steps::Fail("the picture can't be written");
}

// A step that takes one number.
void RegisterNumber(const char* name, const char* expected, Routine (*step)(int)) {
    Steps::Register(name, [=](const std::string& rest) -> Steps::Step {
        std::istringstream words(rest);
        return [step, number = Read<int>(words, expected)] { return step(number); };
    });
}

// For files of steps: "own 101 50" makes somebody a player with fifty diamonds, and "wins 14" one who has won
// fourteen levels; "tiles 100101 18" gives him tiles of a set, "effect 3" an effect of the tiles, "chests 2"
// what two chests bring to the piggy bank, "season 30" what thirty wins bring on the season's track,
// "furnish" all of the room he is in; "offer 3" opens an offer for him, "window Tile/UIExit" opens a window,
// and "picture FILE" saves what can be seen now.
const bool areRegistered = [] {
    Steps::Register("own", [](const std::string& rest) -> Steps::Step {
        std::istringstream words(rest);
        const int resource = Read<int>(words, "a resource"), amount = Read<int>(words, "an amount");
        return [=] { return Give(resource, amount); };
    });
    Steps::Register("tiles", [](const std::string& rest) -> Steps::Step {
        std::istringstream words(rest);
        const int set = Read<int>(words, "a set of tiles"), count = Read<int>(words, "a number of tiles");
        return [=] { return GiveTiles(set, count); };
    });
    Steps::Register("furnish", [](const std::string&) -> Steps::Step {
        return [] { return Do(Shortcuts::FurnishRoom); };
    });
    RegisterNumber("wins", "a number of wins", SetWins);
    RegisterNumber("effect", "an effect", GiveEffect);
    RegisterNumber("chests", "a number of chests", FeedPig);
    RegisterNumber("season", "a number of wins", GetOnInSeason);
    RegisterNumber("offer", "an offer", OpenOffer);
    Steps::Register("window",
                    [](const std::string& path) -> Steps::Step { return [=] { return OpenWindow(path); }; });
    Steps::Register("picture",
                    [](const std::string& file) -> Steps::Step { return [=] { return TakePicture(file); }; });
    return true;
}();

}  // namespace
