/*
 * Compares what templates in the bundles take from the program with a fixed list of what the
 * oldest supported program has. The test walks build/pack.assets and skips templates that are
 * built in. FindUses gathers component names and built-in templates from the rest, and the names
 * in `known` are then struck out. What is left would be missing for players who have that program.
 * The paths are relative, so the test has to run where build lies, after the content was packed.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

#include "engine/objects/Component.h"
#include "support/PackedWorld.h"

namespace {

namespace fs = std::filesystem;

// What the oldest program with the present versionCode has for templates to use.
constexpr const char* known = R"(
    Button Canvas CanvasGroup ChristmasItemScrollView CurveAttr Emitter EnterAssetCheck Figure GuideArrow
    GuideHole GuideMask GuideNpcSay GuideTouchAnywhere Image InputField Label Layout LocalizeRichText M3ItemView
    M3LayerView M3TreasureBox MBDrag Material Popup RectMask RedPointController RoomTaps ScrollView SecretButton
    Slider SpriteRenderer StandsOnEdge TitlePicture Toggle ToggleGroup UIGamePropsButton Parts/AskingWindow
    Parts/Badge Parts/Bar Parts/BestOffer Parts/BoardDots Parts/Butterfly Parts/ButtonBubble Parts/CakePresent
    Parts/Chance Parts/ChestWarning Parts/CirclingTile Parts/CloseButton Parts/Combo Parts/Confetti
    Parts/CoralButton Parts/CountBadge Parts/Counter Parts/CurrencySlot Parts/Curtain Parts/DailyGift
    Parts/DailyTaskItem Parts/EffectPage Parts/EventEntrance Parts/EventGiftButton Parts/EventWindow
    Parts/FireworkStar Parts/FriendHead Parts/FriendTab Parts/FurnitureItem Parts/Gift Parts/GiftButton
    Parts/GiftItem Parts/GiftSticker Parts/GiftTime Parts/GiveUpButton Parts/GoalGroup Parts/GreenButton
    Parts/GreyButton Parts/HelpStep Parts/IconButton Parts/InventoryPage Parts/InventoryTab Parts/InventoryTile
    Parts/LampLight Parts/LastWinWindow Parts/LeavingPrice Parts/LeftToday Parts/LetterPresent Parts/LetterWords
    Parts/LevelButton Parts/MarketButtons Parts/MemberButton Parts/NamedPriceButton Parts/OfferForMoney
    Parts/OfferForVideo Parts/OfferMain Parts/OfferThing Parts/OfferToBuy Parts/PaidButton Parts/Panel
    Parts/PaperScraps Parts/ParcelButtons Parts/ParcelItem Parts/PassAward Parts/PassCard Parts/PassClaim
    Parts/PassTaken Parts/PassVeil Parts/PlacePrice Parts/Popup Parts/PriceButton Parts/ProgressSide
    Parts/PropButton Parts/Purse Parts/Rays Parts/RewardCell Parts/Risers Parts/RoomCard Parts/RoomDone
    Parts/SavedDiamond Parts/SeasonClose Parts/SeasonPanel Parts/SeasonTime Parts/Shade Parts/ShopTag
    Parts/ShopThing Parts/SidePanel Parts/SignInButton Parts/SkipButton Parts/Sky Parts/SmallButton
    Parts/SmallSwitch Parts/SpinPriceButton Parts/StarSparks Parts/Stars Parts/SwitchButton Parts/TalkItem
    Parts/TapHint Parts/TealButton Parts/TealIconButton Parts/TimeLeft Parts/TimeTag Parts/Title Parts/TitleText
    Parts/TrainAgain Parts/TrainCarriage Parts/TrainChest Parts/TrainOpenChest Parts/TrainStation
    Parts/TrainTime Parts/TreasureCounts Parts/VideoButton Parts/Well Parts/WheelField Parts/WinWindow
    Parts/Window Parts/WonCoins Parts/YellowButton)";

// Tells templates from the other files and completes the name in a "use": "Parts/Badge" is looked
// for as build/pack/Parts/Badge.template.json.
constexpr const char* ending = ".template.json";

// Walks the tree and adds to `uses`, which the calls share. A set, so a part that many windows use
// is named once.
void FindUses(const nlohmann::json& node, std::set<std::string>& uses) {
    for (const auto& [name, value] : node.items()) {
        // For an array, items() gives the indices as names. The check for an object keeps those
        // from being looked up as components.
        if (node.is_object() && ComponentType::Find(name)) uses.insert(name);
        // A used template counts only if it is built in. One that lies in a bundle travels with
        // the update, so an older program gets it as well. The value must be text, or the
        // conversion throws.
        if (name == "use" && fs::exists("build/pack/" + std::string(value) + ending))
            uses.insert(std::string(value));
        if (value.is_structured()) FindUses(value, uses);
    }
}

// Updates bring bundles to players whose program is older. What templates in them use of the program itself
// must be there as well, or a window comes without its buttons.
TEST(OlderPrograms, HaveWhatNewContentUses) {
    std::set<std::string> uses;
    // Throws if the folder is missing, so the test fails rather than passing over nothing.
    for (const auto& entry : fs::recursive_directory_iterator("build/pack.assets")) {
        const fs::path file = entry.path(), builtIn = "build/pack" / fs::relative(file, "build/pack.assets");
        // The same relative path below build/pack means that the template ships inside the
        // program. An older program has its own state of that and never meets the new one.
        if (file.string().ends_with(ending) && !fs::exists(builtIn))
            FindUses(nlohmann::json::parse(ReadWhole(file)), uses);
    }
    std::istringstream words(known);
    // The list is split at spaces and line ends, so its layout is free. Names in it that no
    // template uses do no harm, as erase ignores them.
    for (std::string name; words >> name;) uses.erase(name);
    EXPECT_THAT(uses, testing::IsEmpty())
        << "Unless nobody has a program with this versionCode yet, raise it in content/bundles.json.\n"
        << "Then add these to the list.";
}

}  // namespace
