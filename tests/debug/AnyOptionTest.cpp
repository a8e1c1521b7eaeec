#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <random>
#include <string>
#include <vector>

#include "debug/options/DebugOptions.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "levels/LevelSources.h"
#include "support/PlayedGame.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"
#include "util/StringUtils.h"

namespace {

// What is written into an option that takes a value: whatever its number means, one of these is good for it.
const std::vector<std::string> numbers = {"-1",  "0",   "1",    "2",     "3",     "14",
                                          "101", "200", "1101", "10005", "100101"};
const std::vector<std::string> texts = {"Home/UISet", "Tile/UIExit", "Story/UIBlueprint"};

std::string AnyOf(const std::vector<std::string>& words, std::minstd_rand& chance) {
    return words[chance() % words.size()];
}

struct AnyValue {
    std::minstd_rand& chance;
    std::string operator()(const DebugOption::Action&) const { return {}; }
    std::string operator()(const DebugOption::Toggle&) const { return chance() % 2 ? "true" : "false"; }
    std::string operator()(const DebugOption::Number&) const { return AnyOf(numbers, chance); }
    std::string operator()(const DebugOption::Text&) const { return AnyOf(texts, chance); }
    std::string operator()(const DebugOption::Choice& choice) const {
        return std::string(choice.names[chance() % choice.names.size()]);
    }
};

// Answers what the player is asked above everything else: the back key says no, for "yes" might end the game.
// Some questions leave him but one button, and no key. False when nobody asks.
bool Answer() {
    for (const char* path : {UINameConst::UINotice, UINameConst::UIMsgBox}) {
        const UIWindow* question = UIManager::Instance().GetOpenedWindowByPath(path);
        if (!question) continue;
        auto buttons = question->Owner().GetAll<Button>();
        std::erase_if(buttons, [](const Button* button) { return !button->Owner().IsActive(); });
        buttons.size() == 1 ? buttons.front()->Tap() : Program::PressBack();
        return true;
    }
    return false;
}

// Some options later the player taps something, or goes back.
void Play(std::minstd_rand& chance) {
    if (Answer()) return;
    if (chance() % 3 == 0) return Program::PressBack();
    const auto targets = Touch::Targets();
    if (targets.empty()) return;
    Touch::Press(0, targets[chance() % targets.size()].at);
}

// What has been done is written down, for whoever looks for the reason of a fault.
Routine UseAny(int count, std::string* way) {
    std::minstd_rand chance{unsigned(count)};
    std::vector<const DebugOption*> all;
    for (const DebugOptions* group : DebugOptions::All())
        for (const DebugOption& option : group->options)
            if (option.name != "DeleteAllStorage" && !option.name.starts_with("SnapShot"))
                all.push_back(&option);
    std::ranges::shuffle(all, chance);
    // What needs a room or a level comes first, while he may be there.
    std::ranges::partition(all, [](const DebugOption* option) {
        return option->traits & (DebugOption::InRoom | DebugOption::InLevel);
    });
    for (std::size_t i = 0; i < std::size_t(count); ++i) {  // Each once, then any.
        const DebugOption& option = *all[i < all.size() ? i : chance() % all.size()];
        const std::string value = std::visit(AnyValue{chance}, option.what);
        *way = std::string(option.name) + " " + value;
        if (std::getenv("TELL")) Log::Error("-- " + *way);
        try {
            option.Use(value);
        } catch (const UsageError&) {  // It says why it can't.
        }
        co_await Seconds(float(chance() % 60) / 60);
        if (chance() % 3 == 0) Play(chance);
        co_await NextFrame();
        Touch::Release(0);
    }
}

// The options have left some, one after the other, and the level stands still under them.
Routine ReadMessages() {
    while (UIManager::Instance().CloseWindow(UINameConst::UIMsgBox, true)) co_await Seconds(1);
}

class AnyOption : public testing::TestWithParam<const char*> {};

// Lines that only say what somebody has asked for in vain, or gets once more after a reset.
std::string WithoutMisses(const std::string& lines) {
    std::string others;
    for (const std::string& line : StringUtils::Split(lines, '\n')) {
        const auto begins = [&](const char* words) { return line.starts_with(words); };
        constexpr const char* known[] = {"Can't find ",
                                         "Can't get story config",
                                         "Already received room letter",
                                         "There is no window ",
                                         "room ",
                                         "facebookURL or facebookPageId is null"};
        if (!line.empty() && std::ranges::none_of(known, begins)) others += line + "\n";
    }
    return others;
}

// Afterwards the game can still be played. OPTIONS=10000 uses more of them.
TEST_P(AnyOption, LeavesAGameThatCanBePlayed) {
    const char* wish = std::getenv("OPTIONS");
    std::string last;
    Steps::Register("any", [&](const std::string& rest) {
        return [&last, count = StringUtils::Parse<int>(rest)] { return UseAny(count, &last); };
    });
    Steps::Register("read", [](const std::string&) { return [] { return ReadMessages(); }; });
    PlayedGame game;
    EXPECT_EQ(game.Run(fmt::format("{}\nany {}\noption BackLoginTest\nwins 60\noption LevelDifficulty 0\n"
                                   "option LevelIndex 10005\noption PlayLevel\nwait 200\nread\ntile {}\n",
                                   GetParam(), wish ? wish : "400",
                                   LevelSources::Read("content").Taps(10005).front())),
              0);
    EXPECT_EQ(WithoutMisses(game.said), "") << "after " << last;
}
INSTANTIATE_TEST_SUITE_P(, AnyOption,
                         testing::Values("tap UI/AgreeButton\nwait 60",
                                         "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\nwait 200\nwins 50",
                                         "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\nwait 200\n"
                                         "option LevelIndex 10010\noption PlayLevel\nwait 300"));

}  // namespace
