/*
 * Registers steps that put the player into a wanted state, such as goods, wins or an open window.
 * Each works in two stages: a reader turns the text after the step's name into arguments, throwing
 * UsageError where a needed number is missing, and the step it returns starts a routine that does
 * the work. By then reading is over, so the routines report what can't be done through
 * Steps::Fail. Registration happens while the program's static objects are initialised.
 */
#include <fmt/format.h>

#include <functional>
#include <sstream>

#include "activity/pass/BattlePassSubSystem.h"
#include "activity/pass/formats/BattlePassTable.h"
#include "ads/AdSubSystem.h"
#include "assets/VersionManager.h"
#include "debug/Shortcuts.h"
#include "deco/guide/GuideDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"

namespace {

// Reads the next word as a T. The stream remembers its place, so repeated calls take the numbers
// one by one. Missing or unreadable text throws, with what was expected in the message.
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

// Which lessons there are is known when the game is installed. A test may have played another one before it.
Routine SetWins(int wins) {
    const auto isInstalled = [] {
        return VersionManager::Instance().IsLocalVersionFileLoaded() &&
               !GuideDataConfigManager::Instance().AllGuideSteps().empty();
    };
    co_await Steps::Await(isInstalled, "the game isn't installed: the player has to agree first");
    // Asked again after the wait, so that nothing is set on a game still not installed.
    if (isInstalled()) Shortcuts::SetWins(wins);
}

Routine GiveTiles(int set, int count) {
    // An unknown set fails the step before anything is added.
    if (!HomeDataConfigManager::Instance().GetTileGroupData(set))
        co_return Steps::Fail(fmt::format("there are no tiles {}", set));
    InventorySubSystem::Instance().AddTileByTileGroup(count, set, -1,
                                                      BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
}

Routine GiveEffect(int effect) {
    if (!HomeDataConfigManager::Instance().GetTileEffectData(effect))
        co_return Steps::Fail(fmt::format("there is no effect {}", effect));
    InventorySubSystem::Instance().GiveTileEffect(effect);
}

// Only what they bring the piggy bank.
Routine FeedPig(int chests) {
    AdSubSystem& ads = AdSubSystem::Instance();
    if (!ads.GetCurPiggyBank()) co_return Steps::Fail("he has no piggy bank");
    while (chests-- > 0) ads.PiggyBankUpdate();
}

// Only what they bring on the season's track.
Routine GetOnInSeason(int wins) {
    auto& season = BattlePassSubSystem::Instance();
    if (!season.HasRunningBattlePass()) co_return Steps::Fail("no season runs for him");
    season.ExpSourceActivate(BattlePassExpType::LevelWin, wins);
}

// Turns a plain function into a routine. A UsageError from it comes after the step was read, so it
// is reported as a failed step here instead of leaving the routine. The action is taken by value,
// so the routine owns its copy however long it lives.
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
    // The folder's name is cut off for OpenActivityWindow: Activity/Easter/UIEaster becomes
    // Easter/UIEaster.
    const bool isOpen = path.starts_with(events) ? windows.OpenActivityWindow(path.substr(events.size()))
                                                 : windows.OpenWindow(path);
    if (!isOpen) Steps::Fail("there is no window " + path);
    co_return;
}

// A step that takes one number.
void RegisterNumber(const char* example, const char* expected, Routine (*step)(int), const char* help) {
    const auto read = [=](const std::string& rest) -> Steps::Step {
        std::istringstream words(rest);
        // The number is read here, while the text is parsed, so a bad one throws before the
        // routine starts; each run of the step uses the stored value.
        return [step, number = Read<int>(words, expected)] { return step(number); };
    };
    Steps::Register(example, read, help);
}

Steps::Step ReadOwn(const std::string& rest) {
    std::istringstream words(rest);
    // Declarators in one declaration are initialised from left to right, so the resource is read
    // before the amount; as arguments of one call their order would be open.
    const int resource = Read<int>(words, "a resource"), amount = Read<int>(words, "an amount");
    return [=] { return Give(resource, amount); };
}

Steps::Step ReadTiles(const std::string& rest) {
    std::istringstream words(rest);
    const int set = Read<int>(words, "a set of tiles"), count = Read<int>(words, "a number of tiles");
    return [=] { return GiveTiles(set, count); };
}

// The registrations sit in a constant's initialiser, so they run without a call from elsewhere.
const bool areRegistered = [] {
    using Steps::Register;
    Register("own 101 50", ReadOwn, "gives the player fifty diamonds");
    Register("tiles 100101 18", ReadTiles, "gives him so many tiles of a set");
    Register(
        "furnish", [](const std::string&) { return [] { return Do(Shortcuts::FurnishRoom); }; },
        "gives him all of the room that he is in");
    RegisterNumber("wins 14", "a number of wins", SetWins, "makes him somebody who has won so many levels");
    RegisterNumber("effect 3", "an effect", GiveEffect, "gives him an effect of the tiles");
    RegisterNumber("chests 6", "a number of chests", FeedPig,
                   "puts into the piggy bank what six chests bring");
    RegisterNumber("season 30", "a number of wins", GetOnInSeason,
                   "gives him what thirty wins bring on the season's track");
    RegisterNumber("offer 3", "an offer", OpenOffer, "opens an offer for him");
    Register(
        "window Tile/UIExit", [](const std::string& path) { return [=] { return OpenWindow(path); }; },
        "opens a window, an event's with its folder: Activity/Easter/UIEaster");
    return true;
}();

}  // namespace
