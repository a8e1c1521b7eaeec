#include "support/Bot.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <deque>
#include <fstream>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <sstream>

#include "activity/pass/BattlePassConfigManager.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdSubSystem.h"
#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/data/Json.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Label.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "home/formats/HomeTable.h"
#include "home/rooms/RoomNode.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levels/Solver.h"
#include "plugins/SDK.h"
#include "shop/iap/IAPManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageBattlePass.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/ResourceEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"

namespace {

// How long nothing may be there to tap: a revive is shown for twelve seconds.
constexpr double deadEnd = 15;
// How long a tap may take to change what is seen. A button has to answer at all; of other places only so many
// in a row may not.
constexpr double slowestAnswer = 2;
constexpr int mostTapsInVain = 12;

constexpr int firstRoomOfEvents = 901, beachTiles = 100301;

int LevelOnTrack() {
    auto& pass = BattlePassSubSystem::Instance();
    const auto& tables = BattlePassConfigManager::Instance();
    if (!pass.HasRunningBattlePass() || tables.GetBattlePassAllControl().empty()) return 0;
    int level = 0;
    for (const auto& row : tables.GetBattlePass(pass.CurBattlePassID())->Levels)
        if (row.exp <= pass.GetBattlePassStorage(pass.CurBattlePassID())->Exp) level = row.level;
    return level;
}

// The places that cost more than coins: nobody has to furnish them. The game may not have read its tables
// yet.
const std::set<int>& Luxuries() {
    static const std::set<int> places = [] {
        std::stringstream text;
        text << std::ifstream("build/pack.assets/Configs/Home/homedata.json").rdbuf();
        std::set<int> found;
        for (const TableRoom_Node& row : Json::Read<HomeTable>(text.str(), {.textIsNumber = true}).room_node)
            if (row.IsMultiPriceNode()) found.insert(row.id);
        return found;
    }();
    return places;
}

// What the player has now, as his records say it.
Sitting::Belongings Belongings() {
    const StorageManager& saved = StorageManager::Instance();
    Sitting::Belongings has{.coins = CoinModel::Instance().CoinNumber(),
                            .levels = saved.GetStorage<StorageM3Game>()->PlayedLevelIDs.Count(),
                            .track = LevelOnTrack()};
    has.rooms = -1;
    for (const auto& [number, room] : saved.GetStorage<StorageMain>()->HomeData.Rooms) {
        const bool isOfEvent = number >= firstRoomOfEvents;
        (isOfEvent ? has.event : has.pieces) += room->NodeInstallOrder.Count();
        has.rooms += !isOfEvent;
        if (isOfEvent) continue;
        for (const auto& [id, place] : room->Nodes)
            has.openPlaces += place->Status == int(RoomNode::Status::Unlock) && !Luxuries().contains(int(id));
    }
    has.event += int(std::lround(InventorySubSystem::Instance().GetTileProgress(beachTiles) *
                                 InventorySubSystem::FullTileCount));
    return has;
}

bool Plays(const SceneObject& object, std::string_view state) {
    const auto* animator = object.Get<Animator>();
    return object.IsActive() && animator && animator->Current() == state;
}

// What is on the screen. Movements count in the room, where the chosen piece jumps when it is chosen again,
// but not those of buttons, which breathe; nor do running clocks.
std::size_t Picture() {
    std::size_t picture = 0;
    const auto add = [&picture](std::size_t part) { picture = picture * 31 + part; };
    for (const auto& [camera, graphic] : Camera::Visible()) {
        add(std::size_t(graphic));
        if (!Canvas::TopOf(graphic->Owner()))
            add(std::hash<float>()(graphic->Owner().ToWorld().Apply({1, 1}).y));
        if (const auto* image = dynamic_cast<const Image*>(graphic))
            add(std::hash<std::string>()(image->sprite.name));
        if (const auto* label = dynamic_cast<const Label*>(graphic);
            label && label->text.find(':') == std::string::npos)
            add(std::hash<std::string>()(label->text));
    }
    return picture;
}

// What the home offers once in a while. Where there are no videos, the first two are gifts.
bool IsOffer(const std::string& path) {
    return path == UINameConst::UIDailyBonus || path == UINameConst::UISpin ||
           path == UINameConst::UISafeBox || path == UINameConst::UIFurnitureShop ||
           path == UINameConst::UIRVShop || path == UINameConst::UIRVMarket ||
           path.find("/UIGift") != path.npos;
}
bool Sells(const std::string& path) {
    const bool isGift = path == UINameConst::UIDailyBonus || path == UINameConst::UISpin;
    return !isGift || AdSubSystem::Instance().HasAds();
}

// Windows of the home have no business over a level, except for those that level windows open.
bool BelongsToLevel(const UIWindow& window) {
    const std::string& path = window.WindowName();
    return !path.starts_with("Home/") || path == UINameConst::UICurrencyGroup ||
           path == UINameConst::UITipBox;
}

class Player {
public:
    Player(const Sitting& sitting, Sitting::Diary& diary)
        : sitting_(sitting), diary_(diary), chance_(sitting.seed), tileChance_(sitting.seed) {}

    void Play() {
        Log::SetHandler([this](LogLevel level, const std::string& line) {
            if (level == LogLevel::Error) Fail("an error is logged: " + line);
            if (line.find("Home check interrupted") != line.npos)
                diary_.popUps = std::max(diary_.popUps, ++popUps_);
        });
        Steps::Register("sit", [this](const std::string&) { return [this] { return Sit(); }; });
        std::filesystem::create_directories(sitting_.folder);
        const std::filesystem::path steps = sitting_.folder / "steps";
        std::ofstream(steps) << "sit\n";
        std::vector<std::string> options = {"--headless",    "--content", "build/pack", "--data",
                                            sitting_.folder, "--steps",   steps};
        if (!sitting_.settings.empty()) options.insert(options.end(), {"--settings", sitting_.settings});
        if (!sitting_.pictures.empty())
            options.insert(options.end(), {"--screenshot", sitting_.pictures / "last.png"});
        const int code = Program::Run(options, "bot", [this] {
            Clock::SetWallTime(sitting_.begin);
            Scenes::Load("Start");
        });
        if (code != 0) Fail(fmt::format("the game ends with code {}", code));
    }

private:
    Routine Sit() {
        diary_.found = diary_.safe = diary_.last = Belongings();
        diary_.fewestCoins = diary_.found.coins;
        levelAtSale_ = Level();
        LookForPet();
        WatchPurse();
        const double begin = Clock::RealTime(), end = begin + sitting_.minutes * 60;
        lastTarget_ = begin;
        while (!hasFailed_ && (Clock::RealTime() < end || (HasJustWon() && Clock::RealTime() < end + 60))) {
            const double pause = Clock::RealTime() + 0.8 + 0.7 * Chance();
            while (!IsAnswered() || Clock::RealTime() < pause) {
                co_await NextFrame();
                Watch();
                const double minutes = (Clock::RealTime() - begin) / 60;
                const M3GameManager* board = M3GameManager::Instance();
                if (board && board->IsPlaying()) diary_.onBoards += minutes - diary_.minutes;
                diary_.minutes = minutes;
            }
            const auto place = Choose();
            if (!place) continue;
            before_ = Picture();
            tappedAt_ = Clock::RealTime();
            Touch::Press(0, *place);
            co_await NextFrame();
            Touch::Release(0);
        }
        for (int frames = int(40 * Chance()); frames > 0; --frames) co_await NextFrame();
        if (sitting_.isKilled && !hasFailed_) kill(getpid(), SIGKILL);
        Program::Quit();
    }

    // A newer game on the player's other device has given him a pet. This one knows nothing of pets, and yet
    // it has to be there whenever he sits down again.
    void LookForPet() {
        constexpr std::string_view pet = R"({"name":"Fox","age":1.50})";
        const auto levels = StorageManager::Instance().GetStorage<StorageM3Game>();
        if (diary_.found.levels == 0)
            levels->Keep("pet", pet);
        else if (StorageManager::Instance().ToJson().find(pet) == std::string::npos)
            Fail("what only a newer game knows has gone from the save");
    }

    // Nobody leaves while his coins still fly, and before he has put up what they are enough for.
    static bool HasJustWon() {
        const M3GameManager* board = M3GameManager::Instance();
        return !(board && board->IsPlaying()) && CanFurnish();
    }

    // Whether the last tap has changed anything, or has had the time to. Each tap takes a tip away, so one
    // that stands there then has come anew, and be it with the same words.
    bool IsAnswered() {
        if (!before_) return true;
        const bool isLate = Clock::RealTime() - tappedAt_ >= slowestAnswer;
        if (before_ != Picture() ||
            (isLate && UIManager::Instance().GetOpenedWindowByPath(UINameConst::UITipBox))) {
            tapsInVain_ = 0;
            tapsAgain_ = false;
        } else if (!isLate) {
            return false;
        } else if (button_ && Touch::PlaceOn(*button_)) {
            // The first tap may have met it while it slid into its place.
            if (std::exchange(tapsAgain_, true)) Fail("nothing answers");
        } else if (++tapsInVain_ > mostTapsInVain) {
            Fail("nothing answers");
        }
        before_.reset();
        return true;
    }

    double Chance() { return std::uniform_real_distribution<>()(chance_); }

    // ---- What the player taps ----

    // A point to tap; none while the player waits.
    std::optional<Vec2> Choose() {
        if (tapsAgain_ && button_)
            if (const auto place = Touch::PlaceOn(*button_)) return place;
        tapsAgain_ = false;
        button_ = nullptr;
        if (const auto tile = ChooseTile()) return tile;
        if (const auto answer = AnswerStore()) return answer;
        // Beside a busy board the player rather waits than plays with the buttons around it.
        std::vector<std::pair<double, Touch::Target>> targets;
        double sum = M3GameManager::Instance() ? 1 : 0;
        for (const Touch::Target& target : Touch::Targets()) {
            const std::string path = target.object->Path();
            if (path.find("UITouchMask") != path.npos) continue;
            const bool isBesideBoard = path.find("UIGameMain/") != path.npos;
            if (!isBesideBoard) lastTarget_ = Clock::RealTime();
            targets.push_back({isBesideBoard ? 0.02 : Appeal(*target.object), target});
            sum += targets.back().first;
        }
        if (Clock::RealTime() - lastTarget_ > deadEnd) Fail("nothing can be tapped");
        double chosen = sum * Chance();
        for (const auto& [appeal, target] : targets) {
            chosen -= appeal;
            if (chosen >= 0) continue;
            Remember(*target.object);
            return target.at;
        }
        return {};
    }

    std::optional<Vec2> ChooseTile() {
        const M3GameManager* board = M3GameManager::Instance();
        if (!board || !board->IsPlaying() || Chance() < 0.01) return {};
        std::vector<M3Item*> tiles = board->Board().TopItems();
        const auto isClosed = [&](const M3Item* tile) { return !board->PlaceToTouch(tile->id); };
        if (std::ranges::all_of(tiles, isClosed)) return {};
        lastTarget_ = Clock::RealTime();
        const bool slips = Chance() < sitting_.slips;
        if (slips) std::erase_if(tiles, isClosed);
        const M3Item* tile =
            slips ? tiles[chance_() % tiles.size()] : NextTiles(board->Board(), tileChance_).front();
        const auto place = board->PlaceToTouch(tile->id);
        if (place) Note("tile " + std::to_string(tile->id));
        return place;
    }

    // The player buys every other time. As long as a purchase waits, it is the store that asks. Whoever never
    // pays doesn't go there by the same button again.
    std::optional<Vec2> AnswerStore() {
        const UIWindow* question = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINotice);
        const auto& payments = SDK::Instance().iapManager;
        if (!question || !payments || !payments->isPurchaseInProgress()) return {};
        pays_ = !pays_ && !sitting_.neverPays;
        const SceneObject* answer =
            question->Owner().Find(pays_ ? "Root/ButtonObject/RetryButton" : "Root/ButtonObject/MapButton");
        const auto place = answer ? Touch::PlaceOn(*answer) : std::nullopt;
        if (place) Note(pays_ ? "pay" : "pay nothing");
        if (place && sitting_.neverPays && !lastTapped_.empty()) refused_.insert(lastTapped_.back());
        return place;
    }

    // Whether the player's coins are enough for another piece.
    static bool CanFurnish() {
        for (const auto& [number, room] :
             StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms)
            for (const auto& [id, place] : room->Nodes)
                if (number < firstRoomOfEvents && place->Status == int(RoomNode::Status::Unlock) &&
                    HomeDataConfigManager::Instance().GetRoomNode(id)->GetCost().cost <=
                        CoinModel::Instance().CoinNumber())
                    return true;
        return false;
    }

    // How much something draws the player, by what he sees of it.
    double Appeal(const SceneObject& object) const {
        const auto* button = object.Get<Button>();
        if ((button && !button->interactable) || refused_.contains(object.Path())) return 0;
        double appeal = IsSilent(object) ? 0.05 : IsButton(object) ? 1 : 0.3;
        if (Plays(object, "Invite")) appeal = 30;
        if (IsButton(object) && HasPicture(object, "ui_button_green")) appeal = std::max(appeal, 20.0);
        for (const Animator* hint : object.GetAll<Animator>())
            if (!IsButton(object) && Plays(hint->Owner(), "Breathe")) appeal = 10;  // "Tap anywhere".
        // A place that the player can furnish now: that is what he has won his coins for.
        if (Plays(object, "invite")) appeal = 10000;
        if (sitting_.watchesVideos && IsButton(object) && HasPicture(object, "icon_video"))
            appeal = *sitting_.watchesVideos ? 40 : 0;
        // These lead to the next level, and everything else there leads home.
        const std::string path = object.Path();
        if ((path.ends_with("/ButtonPlay") || path.ends_with("/UIClockOfCake/Root/PlayButton")) &&
            CanFurnish())
            return 0;
        // What hasn't helped before loses its charm.
        return appeal * std::pow(0.4, std::ranges::count(lastTapped_, path));
    }
    static bool HasPicture(const SceneObject& object, std::string_view sprite) {
        return std::ranges::any_of(object.GetAll<Image>(), [sprite](const Image* image) {
            return image->Owner().IsActive() && image->sprite.name == sprite;
        });
    }
    // What can be seen to be one, as it sinks below the finger.
    static bool IsButton(const SceneObject& object) {
        const auto* button = object.Get<Button>();
        return button && button->sinksBy > 0;
    }

    // Whether a button shows that it has nothing to answer: locked, or marked as the player's choice already.
    static bool IsSilent(const SceneObject& object) {
        if (object.name == "LockedPlaceBg") return true;
        for (const char* sign : {"LockGroup", "Chose", "UIChose", "Text2/Face"})
            if (const SceneObject* shown = object.Find(sign); shown && shown->IsActive()) return true;
        const auto* face = object.GetAt<Image>("Face");
        return face && face->sprite.name == "ui_common_button_orange";
    }

    void Remember(SceneObject& object) {
        if (IsButton(object) && !IsSilent(object)) button_ = &object;
        lastTapped_.push_back(object.Path());
        if (lastTapped_.size() > 8) lastTapped_.pop_front();
        Note("tap " + lastTapped_.back());
    }
    void Note(const std::string& step) {
        steps_.push_back(step);
        if (steps_.size() > 20) steps_.pop_front();
    }

    // ---- What the player writes down ----

    void Watch() {
        const Sitting::Belongings has = Belongings();
        diary_.earned += std::max(has.coins - diary_.last.coins, 0);
        diary_.spent += std::max(diary_.last.coins - has.coins, 0);
        diary_.fewestCoins = std::min(diary_.fewestCoins, has.coins);
        if (has != diary_.last)
            StorageManager::Instance().AfterSaved([this, has] {
                diary_.safe = has;
                diary_.fewestCoins = std::min(has.coins, diary_.last.coins);
            });
        if (has.rooms == 3 && diary_.last.rooms == 2) diary_.thirdRoomAt = has.levels;
        diary_.last = has;
        const int diamonds = DiamondModel::Instance().DiamondNumber();
        if (diary_.minutes > 0) diary_.wonDiamonds += std::max(diamonds - diary_.diamonds, 0);
        diary_.diamonds = diamonds;
        const int energy = std::exchange(diary_.energy, EnergyModel::Instance().EnergyNumber());
        if (energy > 0 && diary_.energy == 0 && diary_.emptyAt == 0) {
            diary_.emptyAfter = diary_.minutes;
            diary_.emptyAt = Level();
        }
        WatchLevel();
        WatchOffers();
        WatchWay();
        WatchAds();
        if (!sitting_.pictures.empty()) TakePictures();
    }

    // Interstitials are rare, and whoever has ever paid sees none.
    void WatchAds() {
        const int playing = AdSubSystem::Instance().PlayingAdState();
        if (playing == std::exchange(playingAd_, playing)) return;
        diary_.videos += playing == 1;
        if (playing != 2) return;
        ++diary_.interstitials;
        const StorageMain& saved = *StorageManager::Instance().GetStorage<StorageMain>();
        if (saved.IAPData.IAPRecords.Count() > 0) Fail("an interstitial comes though he has paid");
        if (saved.AdData.PlayedInterstitalToday >= 3) Fail("a fourth interstitial comes on one day");
        const double before = std::exchange(interstitialAt_, Clock::RealTime());
        if (before > 0 && interstitialAt_ - before < 15 * 60) Fail("interstitials come too soon");
    }

    // A button of the home leads there, too, and so does the way back from the diamonds; and what another
    // window has covered comes back.
    void WatchOffers() {
        if (M3GameManager::Instance()) return offered_.clear();
        const std::string tapped = lastTapped_.empty() ? "" : lastTapped_.back();
        const bool hasAsked = tapped.find("Viewport/Content/Button") != tapped.npos ||
                              tapped.find("UIShopPanel/") != tapped.npos;
        for (const UIWindow* window : UIRoot::Instance().mRoot->GetAll<UIWindow>()) {
            const std::string& path = window->WindowName();
            if (!window->IsWindowOpened() || !IsOffer(path) || !offered_.insert(path).second || hasAsked)
                continue;
            ++diary_.offers;
            Note("sees " + path);
            if (!Sells(path)) continue;
            diary_.closestSale = std::min(diary_.closestSale, Level() - levelAtSale_);
            levelAtSale_ = Level();
        }
    }

    // A player can only have so much energy: a present of more would be none. And whoever spends a season's
    // money is led nowhere: he plays.
    void WatchPurse() {
        const auto look = [this](const BaseEvent& event) {
            const auto& change = dynamic_cast<const ResourceChangedEvent&>(event);
            if (change.ID == ResourceId::Energy && change.current > EnergyModel::Instance().MaxEnergy())
                Fail("a present of energy is lost");
            if (change.ID >= ResourceId::ThanksGivingCoin && change.current < change.before) way_.clear();
        };
        EventDispatcher::Instance().AddEventListener("COMMON_RESOURCE_CHANGE", Bound(&watch_, look));
    }

    // No player may be led in a circle: through the same three windows, and through them once more. What only
    // answers him leads nowhere: he may try to pay, and look at what there is to win, as often as he likes.
    // Whoever pays, be it diamonds, may come back for more.
    void WatchWay() {
        static const std::set<std::string> answers = {UINameConst::UIWaiting, UINameConst::UINotice,
                                                      UINameConst::UITouchMask};
        if (M3GameManager::Instance()) return way_.clear();
        std::set<std::string> open;
        for (const UIWindow* window : UIRoot::Instance().mRoot->GetAll<UIWindow>())
            if (window->IsWindowOpened() && !answers.contains(window->WindowName()) &&
                !window->WindowName().ends_with("Preview"))
                open.insert(window->WindowName());
        const int diamonds = DiamondModel::Instance().DiamondNumber();
        hasPaid_ |= diamonds < std::exchange(diamonds_, diamonds);
        const bool pays = hasPaid_ || (!sitting_.settings.empty() && !sitting_.neverPays);
        for (const std::string& path : open) {
            if (open_.contains(path)) continue;
            way_.push_back(path);
            if (!pays || path.find("Reward") == path.npos) continue;
            way_.clear();
            hasPaid_ = false;
        }
        open_ = std::move(open);
        constexpr std::ptrdiff_t circle = 3;
        while (way_.size() > 2 * circle) way_.pop_front();
        if (way_.size() == 2 * circle && std::set(way_.begin(), way_.begin() + circle).size() == circle &&
            std::equal(way_.begin(), way_.begin() + circle, way_.begin() + circle))
            Fail(fmt::format("he is led in a circle: {}", fmt::join(way_, ", ")));
    }

    // Of every window that the player sees for the first time, once it has appeared.
    void TakePictures() {
        for (const UIWindow* window : UIRoot::Instance().mRoot->GetAll<UIWindow>()) {
            if (!window->IsWindowOpened()) continue;
            const auto [seen, isNew] = seen_.emplace(window->WindowName(), Clock::RealTime());
            if (seen->second < 0 || Clock::RealTime() - seen->second < 1) continue;
            seen->second = -1;
            std::string name = window->WindowName();
            std::ranges::replace(name, '/', ' ');
            const std::filesystem::path file = sitting_.pictures / (name + ".png");
            if (std::filesystem::exists(file)) continue;
            // Letters need some looks to be as sharp as they can.
            for (int look = 0; look < 8; ++look) Renderer::Draw();
            Renderer::SavePicture(file);
        }
    }

    // The number of the level that the player plays, or will play next.
    static int Level() {
        return StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount + 1;
    }

    void WatchLevel() {
        if (M3GameManager::Instance()) popUps_ = 0;
        if (const M3GameManager* board = M3GameManager::Instance(); board && board->IsPlaying())
            for (const UIWindow* window : UIRoot::Instance().mRoot->GetAll<UIWindow>())
                if (window->IsWindowOpened() && !BelongsToLevel(*window))
                    Fail(window->WindowName() + " opens over a level");
        for (const char* helper : {UINameConst::UIResurrect, UINameConst::UITimeUp, UINameConst::UIRetry})
            if (Level() < int(diary_.failed.size()) && UIManager::Instance().GetOpenedWindowByPath(helper))
                diary_.failed.set(Level());
        const LevelDataModel& level = LevelDataModel::Instance();
        if (level.CurrLevelID() == 0 || level.IsOver() == std::exchange(wasOver_, level.IsOver())) return;
        if (!wasOver_) return;
        const std::string result = level.LevelResult().LevelResultStr;
        diary_.won += result == LevelResultVO::STRING_RESULT_PASS;
        diary_.lost += result == LevelResultVO::STRING_RESULT_FAIL;
    }

    void Fail(const std::string& what) {
        if (std::exchange(hasFailed_, true)) return;
        std::string text = what + ", after";
        for (const std::string& step : steps_) text += "\n    " + step;
        std::strncpy(diary_.fault, text.c_str(), sizeof diary_.fault - 1);
    }

    const Sitting& sitting_;
    Sitting::Diary& diary_;
    std::minstd_rand chance_;
    RandomSource tileChance_;
    std::deque<std::string> lastTapped_, steps_;
    std::map<std::string, double> seen_;  // Windows, and since when; below 0: there is a picture.
    double lastTarget_ = 0;               // When there was something to tap.
    std::optional<std::size_t> before_;   // What the player saw when he tapped, until that has changed.
    double tappedAt_ = 0;
    Ref<SceneObject> button_;  // What was tapped last, if it was a button.
    bool tapsAgain_ = false;   // The same button.
    int tapsInVain_ = 0;
    int popUps_ = 0;  // Since the player came home.
    std::set<std::string> offered_;
    Object watch_;                 // What is listened to ends with it.
    std::set<std::string> open_;   // Windows,
    std::deque<std::string> way_;  // and those that have opened last, since he came home.
    int diamonds_ = 0;
    bool hasPaid_ = false;  // Diamonds, since he last got something.
    int levelAtSale_ = 0;
    bool pays_ = sitting_.seed % 2;
    std::set<std::string> refused_;  // Buttons that have asked the player for money.
    int playingAd_ = 0;
    double interstitialAt_ = 0;
    bool wasOver_ = false, hasFailed_ = false;
};

}  // namespace

Sitting::Diary Sitting::Play() const {
    // Both processes see this memory, so a killed one leaves its diary behind.
    void* shared = mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Diary& diary = *new (shared) Diary;
    std::fflush(nullptr);  // Or both would write it.
    const pid_t game = fork();
    if (game == 0) {
        if (!std::freopen("/dev/null", "w", stdout)) _exit(3);
        Player(*this, diary).Play();
        _exit(0);
    }
    int status = 0;
    waitpid(game, &status, 0);
    Diary told = diary;
    munmap(shared, sizeof(Diary));
    const bool isExpected = isKilled ? WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL : status == 0;
    if (!isExpected && !*told.fault) std::strcpy(told.fault, "the game has crashed");
    return told;
}
