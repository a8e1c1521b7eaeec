/*
 * Brings messages, rewards and interruptions to the player at a given point of the game, and
 * checks that he gets to see them at a good time and can play on. Meet forks a process in which a
 * Meeting runs the game from a script: the steps of the moment, then arrive, then playon. Watch
 * compares the windows from frame to frame and counts sightings in seen_, which Play checks once
 * the game has ended. Failed checks stay in the child, and the parent learns of them by its exit
 * status.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "debug/options/DebugOptions.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/draw/Label.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "protocol/profile.pb.h"
#include "scenes/Attention.h"
#include "scenes/ClientMgr.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/PaymentBook.h"
#include "social/DeepLinkModel.h"
#include "social/account/SaveProgressController.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/EnergyModel.h"
#include "support/NewContent.h"
#include "support/PlayedGame.h"
#include "support/Server.h"
#include "support/SignIn.h"
#include "tilegame/board/M3GameManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"

namespace {

// ---- Where the player is ----

struct Moment {
    // Becomes the name of the test case, so it takes only letters and digits and must differ from
    // the others. silentAt refers to it, and the test body knows Title by name.
    const char* name;
    // One word and its argument to a line. The last line needs its line break, as Play puts arrive
    // directly behind it.
    const char* steps;   // Lead there, from the title on.
    bool isNew = false;  // He has never played before.
};

// The waits choose the point within a change: CurtainToLevel stops 10 after the tap, Level 240
// after the same tap. Steps with home wait for quiet first, so that the game's own windows are out
// of the way.
const Moment moments[] = {
    {"Title", "wait 30\n"},
    {"Loading", "tap ButtonGroup/PlayButton\nwait 40\n"},
    {"Film", "tap ButtonGroup/PlayButton\nwait 150\n", true},
    {"FirstScene", "tap ButtonGroup/PlayButton\ntap SkipButton\nwait 120\n", true},
    {"FirstLesson", "tap ButtonGroup/PlayButton\ntap SkipButton\nwait 120\ntap Root/MaskButton\nwait 90\n",
     true},
    {"Choice", "tap ButtonGroup/PlayButton\nhome\nchoose\nwait 60\n"},
    {"Blueprint", "tap ButtonGroup/PlayButton\nhome\nwindow Story/UIBlueprint\nwait 60\n"},
    {"LookBack", "tap ButtonGroup/PlayButton\nhome\nfurnish\nlookback\nwait 90\n"},
    {"Settings", "tap ButtonGroup/PlayButton\nhome\nwindow Home/UISet\nwait 30\n"},
    {"Inventory", "tap ButtonGroup/PlayButton\nhome\nwindow Home/UIInventory\nwait 60\n"},
    {"Question", "tap ButtonGroup/PlayButton\nhome\nback\nwait 30\n"},
    {"Notice", "tap ButtonGroup/PlayButton\nhome\ntell\nwait 30\n"},
    {"CurtainToLevel", "tap ButtonGroup/PlayButton\nhome\ntap MsgUI/BtnNextGoToLevel\nwait 10\n"},
    {"Level", "tap ButtonGroup/PlayButton\nhome\ntap MsgUI/BtnNextGoToLevel\nwait 240\n"},
    {"SecondChance",
     "tap ButtonGroup/PlayButton\nhome\ntap MsgUI/BtnNextGoToLevel\nwait 240\noption GameFail\nwait 120\n"},
    {"AfterWin",
     "tap ButtonGroup/PlayButton\nhome\ntap MsgUI/BtnNextGoToLevel\nwait 240\noption GameVictory\nwait "
     "180\n"},
    {"WayHome", "tap ButtonGroup/PlayButton\nhome\ntap MsgUI/BtnNextGoToLevel\nwait 240\nleave\nwait 10\n"},
};

// ---- What arrives there ----

SignInService network;

// Arrive calls come inside the running game; the other fields tell Watch what to look for and Play
// what to demand. The defaults suit something that shows nothing, such as SignedIn: then only the
// playing on is tested.
struct Arrival {
    const char* name;
    std::function<void()> come;
    const char* window = "";    // Where he is to see it, or nowhere.
    // With words, the window counts only while a label shows them, and a second sighting fails.
    // Without words an open window is enough and repeats are not judged.
    const char* words = "";     // What it says there, or the key of that.
    // Spares it the failure for coming between while he has something else before him.
    bool isAnswer = false;      // To his own tap: that comes at once.
    // Names of moments, with spaces between. Title does more than the others: with it, IsSettled
    // takes the arrival as dealt with whenever he is on the login scene.
    const char* silentAt = "";  // Moments in which there is nothing to say of it.
};

// The server has progress from elsewhere.
void Differ(bool isForced) {
    auto& storage = StorageManager::Instance();
    storage.NotePlay();  // He has something to lose.
    auto& wins = storage.GetStorage<StorageM3Game>()->PlayedLevelCount;
    // Read after NotePlay, so that whatever that did to the version stays, and before the wins are
    // touched.
    const std::uint64_t own = storage.LocalVersion;
    const int before = wins;
    // wins refers into the save itself, so for a moment his own progress says 30, and the profile
    // is written from that. Count and version go back before the conflict is reported: a player
    // with 3 wins still has 3, against 30 on the server.
    wins = 30;
    QuorraKit::Network::API::Protocol::Profile profile;
    profile.set_json(storage.ToJson());
    profile.set_version(1000000);
    profile.set_force(isForced);
    wins = before;
    storage.LocalVersion = own;
    storage.OnServerProfileConfict(profile, {});
}

// Takes the first product there is, so the list must not be empty. Give runs before ShowLater,
// which is handed its result: the product is given first and shown afterwards.
void BePaid() {
    auto& shop = PurchaseSubSystem::Instance();
    const std::string& product = IapDataConfigManager::Instance().GetAllPurchaseItem().front().product_id;
    shop.ShowLater(product, shop.Give({.ProductId = product, .TransactionId = "late"}));
}

// The makers have written to all players.
void SendLetter() {
    // The stream has no name and closes at the end of the statement, so the whole letter is on
    // disk before the list is asked for. It replaces the empty list that Meet wrote.
    std::ofstream(Program::Started().data / "server/config/mails.json")
        << R"({"late": {"title": "A late letter", "rewards": {"101": 5}}})";
    MailModel::Instance().RequestMailList();
}

// The second room is his now, but its files are still on a server.
void FetchRoom() {
    RoomManager::Instance().UnLockRoom(2);
    auto& updates = ResourceUpdateSubSystem::Instance();
    // Makes sure that the files are absent, as Meet holds them back with KeepOut. If they were
    // there, nothing would have to be fetched and the arrival would prove nothing.
    EXPECT_FALSE(updates.IsResReady4Room(2));
    updates.CheckAllRoomRes(2);
    updates.DownloadRoomRes();
}

// Order and names both matter: the plain run takes the first four together, and Meet chooses a
// server, a list of letters or files held back by the name of the first arrival it gets.
const std::vector<Arrival> arrivals = {
    {"RefusedSignIn",
     [] {
         SDK::Instance().loginDispatcher.onLoginOver("FaceBook", {}, {.err = Constants::kErrorNotSupported});
     },
     UINameConst::UINotice, "&key.UI_fb_accesstoken_ru_pwchange_text"},
    {"FullDisk",
     [] {
         EventManager::Instance()
             .Trigger<DownloadFileEvent>()
             .Data("a room", "DiskFullException", "", 0)
             .Trigger();
     },
     UINameConst::UIMsgBox, "&key.UI_storage_full_notice_text", false, "Loading WayHome"},
    {"LostCoupon", [] { DeepLinkModel::Instance().IsRefused = true; }, UINameConst::UINotice,
     "&key.UI_coupon_refused_text"},
    {"OtherProgress", [] { Differ(false); }, UINameConst::UIChooseProgress},
    {"NewerProgress", [] { Differ(true); }, UINameConst::UINotice,
     "&key.UI_profile_force_use_server_profile_desc", false, "Title"},
    {"OtherDevice", [] { EventManager::Instance().Trigger<AccountLoginOtherDeviceEvent>().Trigger(); },
     UINameConst::UINotice, "&key.UI_errmsg_duplicate_login_native", false, "Title"},
    {"PaidProduct", BePaid, UINameConst::UIGetReward},
    {"RefusedPurchase", [] { PurchaseSubSystem::Instance().PurchaseItem("nothing", {}); },
     UINameConst::UINotice, "&key.UI_cannot_connect_to_google_play", true},
    {"Coupon",
     [] {
         DeepLinkModel::Instance().CouponList.push_back({{{101, 5}}, "Hello", "For you"});
     },
     UINameConst::UICoupon},
    {"Letter", SendLetter, UINameConst::Mail, "A late letter"},
    {"Room", FetchRoom, UINameConst::UIDownLoadFinish, "&key.UI_download_finish_desc"},
    {"SignedIn", [] { network.SignIn("mia"); }},
    {"LowMemory", [] { ObjectWorld::Instance().Tell([](Component& each) { each.LowMemory(); }); }},
    {"BackKey", [] { Program::PressBack(); }},
    {"Restart", [] { Program::Quit(); }},
};

bool IsSeen(const Arrival& arrival) {
    const UIWindow* window = UIManager::Instance().GetOpenedWindowByPath(arrival.window);
    // A closed window is not seen, and an open one without words to look for is. Watch asks only
    // about arrivals that have a window.
    if (!window || !*arrival.words) return window;
    std::string words;
    LocalizationManager::Instance().TryGetLocalizedString(arrival.words, words);
    // The whole text has to match; a label that has the words among others does not count.
    for (const Label* label : window->Owner().GetAll<Label>())
        if (label->text == words) return true;
    return false;
}

// ---- The game ----

// Somebody plays on, whatever comes, until he has been in a level and at home again.
class Meeting {
public:
    Meeting(const Moment& moment, std::vector<Arrival> coming, bool isHasty)
        : moment_(moment), coming_(std::move(coming)), isHasty_(isHasty) {}

    void Play(PlayedGame& game, const std::vector<std::string>& options) {
        // The words must be known before the script runs. For Title it reads: tap UI/AgreeButton,
        // wins 3, signin, wait 30, arrive, playon.
        Register();
        game.Play(std::string("tap UI/AgreeButton\n") + (moment_.isNew ? "" : "wins 3\n") + "signin\n" +
                      moment_.steps + "arrive\nplayon\n",
                  options);
        for (const Arrival& arrival : coming_) {
            if (!IsToBeSeen(arrival)) continue;
            // The game has ended here, so 0 means that he was not shown it at all. A 1 can also
            // come from IsSettled, without any window.
            EXPECT_GE(seen_[arrival.name], 1) << arrival.name << " is lost";
            if (*arrival.words) EXPECT_LE(seen_[arrival.name], 1) << arrival.name << " comes again";
        }
    }
    // After a new start.
    void PlayAgain(PlayedGame& game, const std::vector<std::string>& options) {
        // Runs in a second process, forked from a parent in which the first Play did not run, so
        // the words have to be registered again. With nothing left to expect, HasSeenAll is true
        // at once, and a level and the way home are enough.
        coming_.clear();
        Register();
        game.Play("tap ButtonGroup/PlayButton\nplayon\n", options);
    }

private:
    static void Learn(const char* word, const Steps::Step& step) {
        // What stands behind the word in the script is ignored.
        Steps::Register(word, [step](const std::string&) -> Steps::Step { return step; });
    }
    static void LearnToDo(const char* word, std::function<void()> action) {
        Learn(word, [action] { return Do(action); });
    }
    // Makes a step of a plain action and ends without letting a frame pass. It takes the action by
    // value, so that the coroutine owns it and does not depend on what the caller passed.
    static Routine Do(std::function<void()> action) {
        action();
        co_return;
    }

    // Some of these steps hold this, so the Meeting has to live as long as the script runs.
    void Register() {
        Learn("signin", SignIn);
        // Has to follow home in a script, as it relies on the decoration window being open.
        LearnToDo("choose", [] {
            UIManager::Instance()
                .GetOpenedWindowByPath<UIDecorationMainController>(UINameConst::UIDecorationMain)
                ->GuideClickBubble("400102");
        });
        LearnToDo("lookback", [] { EventDispatcher::Instance().DispatchEvent("REVIEW_CUR_ROOM_DECOR"); });
        LearnToDo("tell", [] { CommonUtils::OpenCommonConfirmWindow({.DescString = "?"}); });
        LearnToDo("leave", GoHome);
        Learn("home", [this] { return BeHome(); });
        Learn("arrive", [this] { return Arrive(); });
        Learn("playon", [this] { return PlayOn(); });
    }

    // Until the title is there. Whoever signs in leaves the game for that, and may come back first.
    static Routine SignIn() {
        const auto title = [] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILogin); };
        co_await Until(title);
        // Set before he signs in, so that his request goes to this service, where SignedIn can
        // answer it later.
        SDK::Instance().loginService = &network;
        SaveProgressController::SignInWithFacebook(*title(), {});
    }

    // Without one there are no levels.
    static void HaveSofa() {
        // Buys only while nothing in room 1 is finished, so it can be called again and again. In
        // another room, or in none, it does nothing.
        Room* room = RoomManager::Instance().CurrentInRoom();
        if (room && room->Id() == 1 && room->Data().GetFinishedNodeCount() == 0) room->BuyNode(400101, {});
    }

    // Until nothing more comes up by itself.
    Routine BeHome() {
        // 24 hours in milliseconds, 86,400,000, so that a lack of energy does not keep him from a
        // level.
        EnergyModel::Instance().SetEnergyUnlimitedTimeDirectly(24 * 3600 * 1000);
        const double begin = Clock::RealTime();
        // Eight checks in a row, 4 seconds, end the wait. After a disturbance quiet goes to 0 and
        // the loop raises it to 1 at once, so seven more checks, 3.5 seconds, are enough.
        for (int quiet = 0; quiet < 8; ++quiet) {
            co_await Seconds(0.5f);
            if (Clock::RealTime() > begin + 120) Steps::Fail("he doesn't come to rest " + Before());
            if (IsAt(SceneType::Home) && Attention::IsFree()) {
                HaveSofa();
                continue;
            }
            quiet = 0;
            TapSomething();
            // The press lasts for a frame before it is released, so that the game can notice it.
            co_await NextFrame();
            Touch::Release(0);
        }
    }
    static bool IsAt(SceneType scene) { return SceneFsm::Instance().GetCurrSceneType() == scene; }
    static void GoHome() { ClientMgr::Instance().BeforeEnterWorld(); }

    // There is nothing more to say of it: on the title of some things, nor of the new room when he is there.
    // Whoever comes from a level is led into it.
    static bool IsSettled(const Arrival& arrival) {
        const Room* room = RoomManager::Instance().CurrentInRoom();
        // window is a plain pointer to text, so one side is made a string; otherwise addresses
        // would be compared.
        return (IsAt(SceneType::Login) && IsSilent(arrival, "Title")) ||
               (arrival.window == std::string(UINameConst::UIDownLoadFinish) && room && room->Id() == 2);
    }

    // Nothing comes by itself while he has something else before him.
    void Watch() {
        const SceneType scene = SceneFsm::Instance().GetCurrSceneType();
        // True in the one frame in which the scene has changed, and at the first call, as scene_
        // starts as Non. What appears together with its scene has not come between anything.
        const bool isArriving = std::exchange(scene_, scene) != scene;
        for (const Arrival& arrival : coming_) {
            // Stands for one sighting, so it is neither lost nor waited for. If its words show
            // later all the same, the count goes to 2 and Play reports that it comes again.
            if (IsSettled(arrival) && seen_[arrival.name] == 0) seen_[arrival.name] = 1;
            const bool isSeen = *arrival.window && IsSeen(arrival);
            // Only the step from not seen to seen counts, however many frames it stays. If it
            // closes and opens again, that is a second sighting.
            const bool wasSeen = std::exchange(wasSeen_[arrival.name], isSeen);
            const bool isNew = !wasSeen && isSeen;
            seen_[arrival.name] += isNew;
            if (isNew) seenSince_ = Clock::RealTime();
            if (wasSeen && !isSeen && Clock::RealTime() < seenSince_ + 0.4)
                ADD_FAILURE() << arrival.name << " is gone before he could read it";
            // The mail window was open in the frame before, so this is the next letter for
            // somebody who is reading letters already.
            const bool isNextLetter = hadLetters_ && arrival.window == std::string(UINameConst::Mail);
            // wasFree_ is from the frame before. Asked now, Attention would already be taken by
            // the new window itself, and the arrival would be blamed for its own presence.
            if (isNew && !wasFree_ && !isArriving && !arrival.isAnswer && !isNextLetter &&
                scene != SceneType::Login && !isHasty_)
                ADD_FAILURE() << arrival.name << " comes between";
        }
        // Set after the loop, for the next frame. Set before it, they would include what this
        // frame has opened.
        wasFree_ = Attention::IsFree();
        hadLetters_ = UIManager::Instance().GetOpenedWindowByPath(UINameConst::Mail);
    }

    // A patient player does nothing for two seconds, and what he has before him stays as it is. A hasty one
    // taps on, where he saw something a moment ago.
    Routine Arrive() {
        // Taken before anything comes, so that a window which opens at once is judged by what he
        // had before him until then.
        wasFree_ = Attention::IsFree();
        // No frame passes between them, so several arrivals compete for the same moment and have
        // to queue.
        for (const Arrival& arrival : coming_) arrival.come();
        // Goes by the first arrival only: in a run led by another one, the sign-in begun on the
        // title gets no answer any more.
        if (coming_.front().name != std::string("SignedIn")) SDK::Instance().loginService = nullptr;
        std::optional<Vec2> aim;
        for (int frames = 0; frames < 120; ++frames) {
            co_await NextFrame();
            Watch();
            if (!isHasty_ || frames % 10 > 1) continue;
            if (frames % 10 == 1)
                Touch::Release(0);
            else if (const auto last = std::exchange(aim, Aim()))
                Touch::Press(0, *last);
        }
    }

    // Only presses, and tells whether there was anything to press. The caller has to let a frame
    // pass and release touch 0.
    bool TapSomething() {
        const auto at = Aim();
        if (at) Touch::Press(0, *at);
        return at.has_value();
    }
    std::optional<Vec2> Aim() {
        std::vector<Touch::Target> targets = Touch::Targets();
        // Masks take taps but lead nowhere. If they counted, a screen with nothing but a mask
        // would seem to answer, and PlayOn would not notice that he is stuck.
        std::erase_if(targets, [](const Touch::Target& target) {
            return target.object->Path().find("UITouchMask") != std::string::npos;
        });
        // Also keeps the remainder below from dividing by zero.
        if (targets.empty()) return {};
        return targets[chance_() % targets.size()].at;
    }

    // What he sees, for a failed test.
    static std::string Before() {
        std::string seen = "before";
        for (const auto& object : UIRoot::Instance().mRoot->Children())
            if (object->IsActive()) seen += " " + object->name;
        return seen;
    }

    // He looks at what has come before he taps on it, and rests at home for some seconds.
    Routine PlayOn() {
        const double begin = Clock::RealTime();
        double lastTap = begin;
        bool hasPlayed = false;
        for (int rests = 0; Clock::RealTime() < begin + 900;) {
            bool isAtRest = false;
            // 40 frames, about two thirds of a second, go by before a tap. One free moment at home
            // among them makes it a rest.
            for (int frames = 0; frames < 40; ++frames) {
                co_await NextFrame();
                Watch();
                isAtRest |= IsAt(SceneType::Home) && wasFree_;
            }
            if (isAtRest) {
                lastTap = Clock::RealTime();
                // Acts at the fifth rest in a row, after about 200 frames. Then he quits if he has
                // been in a level and has seen what was due; otherwise he starts a level, and
                // something still missing gets another round.
                if (++rests < 5) continue;
                if (hasPlayed && HasSeenAll()) co_return Program::Quit();
                HaveSofa();
                UIMainGroupController::PlayGame();
            }
            rests = 0;
            // A board in play is enough, he need not win. He leaves at once, so that what has
            // waited for home gets its turn.
            if (const auto* board = M3GameManager::Instance(); board && board->IsPlaying()) {
                hasPlayed = true;
                lastTap = Clock::RealTime();
                GoHome();
                continue;
            }
            // Only a tap that found something starts the 12 seconds anew.
            if (TapSomething()) lastTap = Clock::RealTime();
            co_await NextFrame();
            Watch();
            Touch::Release(0);
            if (Clock::RealTime() < lastTap + 12) continue;  // A wheel may turn.
            ADD_FAILURE() << "he sits where nothing takes taps, " << Before();
            co_return Program::Quit();
        }
        ADD_FAILURE() << "he never gets into a level and home again, " << Before();
        Program::Quit();
    }

    static bool IsSilent(const Arrival& arrival, const std::string& moment) {
        // Looks for the name anywhere in the text, so Level would also be found in a silentAt that
        // says CurtainToLevel.
        return std::string(arrival.silentAt).find(moment) != std::string::npos;
    }
    bool IsToBeSeen(const Arrival& arrival) const {
        return *arrival.window && !IsSilent(arrival, moment_.name);
    }
    bool HasSeenAll() {
        // For a name not met so far, seen_ makes an entry of 0, which is why this method is not
        // const.
        return std::ranges::all_of(coming_, [this](const Arrival& arrival) {
            return !IsToBeSeen(arrival) || seen_[arrival.name] > 0;
        });
    }

    // Only a reference, so the moment has to outlive the Meeting, as the parameter of the test
    // does.
    const Moment& moment_;
    std::vector<Arrival> coming_;
    const bool isHasty_;
    // How things stood at the end of the last Watch, not how they stand now.
    bool wasFree_ = false, hadLetters_ = false;
    SceneType scene_ = SceneType::Non;
    std::map<std::string, int> seen_;
    std::map<std::string, bool> wasSeen_;
    double seenSince_ = 0;
    // Starts from 1 in each Meeting, so the same targets in the same order lead to the same taps,
    // and a failure can be repeated.
    std::minstd_rand chance_{1};
};

class MomentsTest : public testing::TestWithParam<Moment> {
protected:
    // Each start of the game is a process of its own, as on a device.
    static void Meet(const std::vector<Arrival>& coming, bool isHasty) {
        // One name decides the set-up for the whole run, so an arrival that needs a server has to
        // be the first in the list.
        const std::string name = coming.front().name;
        SCOPED_TRACE(name + (isHasty ? ", and he is in a hurry" : ""));
        PlayedGame game;
        std::vector<std::string> options = {"--date", "2030-3-1"};
        std::unique_ptr<ServerProcess> server;
        if (name == "SignedIn" || name == "NewerProgress" || name == "Letter") {
            server = std::make_unique<ServerProcess>(game.folder / "server");
            options.insert(options.end(), {"--settings", server->Settings()});
        }
        // An empty list to begin with, so that the letter is not there before SendLetter writes
        // it.
        if (name == "Letter") std::ofstream(game.folder / "server/config/mails.json") << "{}";
        Meeting meeting(GetParam(), coming, isHasty);
        InProcess([&] {
            std::unique_ptr<NewContent> content;
            if (name == "Room") {
                // Made in the child and gone when its play is over. The options added here stay in
                // the child's copy.
                content = std::make_unique<NewContent>(game.folder / "late");
                content->KeepOut("4002");
                std::ranges::copy(content->Options(), std::back_inserter(options));
            }
            meeting.Play(game, options);
        });
        // Starts in the same folder with the same options, so the second process finds what the
        // first one left behind.
        if (name == "Restart") InProcess([&] { meeting.PlayAgain(game, options); });
        server = nullptr;
    }

private:
    static void InProcess(const std::function<void()>& play) {
        const pid_t game = fork();
        if (game == 0) {
            play();
            // _exit writes out no buffers, so without this the messages about failed checks could
            // be lost. It stands in place of exit so that the child does not go through the
            // clean-up of the test program it was copied from.
            fflush(stdout);
            _exit(HasFailure());
        }
        int status = 0;
        waitpid(game, &status, 0);
        // A failed check makes the child exit with 1, which appears here as 256, and a crash
        // leaves the number of its signal. So 0 means that it came to its end with no failure.
        EXPECT_EQ(status, 0);
    }
};

// Whatever arrives finds its moment, and he plays on. EACH=1 lets each thing arrive alone at every moment,
// for a patient player and for one who taps on; EACH=Coupon only that.
TEST_P(MomentsTest, WhatArrivesWaitsForItsTurn) {
    const char* each = std::getenv("EACH");
    if (!each) return Meet({arrivals.begin(), arrivals.begin() + 4}, false);
    // Nobody has a second room before he has furnished the first, or been at home.
    const bool hasRooms = !GetParam().isNew && GetParam().name != std::string("Title");
    for (const Arrival& arrival : arrivals) {
        if (!hasRooms && arrival.name == std::string("Room")) continue;
        // EACH is held against the start of the name: Coupon does not take LostCoupon, while Re
        // takes RefusedSignIn, RefusedPurchase and Restart. With 1, a moment has 15 arrivals for
        // two kinds of player, 30 runs, or 28 where the room is left out.
        for (const bool isHasty : {false, true})
            if (each == std::string("1") || std::string(arrival.name).starts_with(each))
                Meet({arrival}, isHasty);
    }
}

// With no prefix, a case is called by test and moment, for example
// WhatArrivesWaitsForItsTurn/Level, which a filter can pick.
INSTANTIATE_TEST_SUITE_P(, MomentsTest, testing::ValuesIn(moments),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
