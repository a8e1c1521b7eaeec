/*
 * Collects the option tables of the other files and lets the panel and steps files find and use an
 * option by its name. Each DebugOptions object enters itself into Groups as it is constructed, and
 * Find searches what is there. Use first asks IsUsable, then Write reads the text according to the
 * kind of option. A text that doesn't fit travels as invalid_argument up to Use, which adds the
 * option's name and throws a UsageError; a step turns that into its failure.
 */
#include "debug/options/DebugOptions.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "home/rooms/RoomManager.h"
#include "scenes/SceneFsm.h"
#include "ui/popups/UITransitionController.h"
#include "util/StringUtils.h"

namespace {

// So long a step waits for the level or the room that its option needs.
constexpr double patience = 20;

std::vector<const DebugOptions*>& Groups() {
    // Made at the first call, because tables in other files register during static initialisation,
    // whose order between files isn't fixed.
    static std::vector<const DebugOptions*> groups;
    return groups;
}

// The unnamed second parameter only selects the overload for the type.
bool Read(const std::string& text, bool) {
    if (text != "true" && text != "false") throw std::invalid_argument("neither \"true\" nor \"false\"");
    return text == "true";
}
int Read(const std::string& text, int) { return StringUtils::Parse<int>(text); }
std::string Read(const std::string& text, const std::string&) { return text; }

// A Choice comes here too, as a Value of std::string; its own set refuses unknown names.
template <class T>
void Write(const DebugOption::Value<T>& value, const std::string& text) {
    if (!value.set) throw std::invalid_argument("it can only be read");
    value.set(Read(text, T()));
}
void Write(const DebugOption::Action& press, const std::string& text) {
    if (!text.empty()) throw std::invalid_argument(fmt::format("\"{}\" is too much", text));
    press();
}

// The value is taken by copy, since the coroutine goes on after its caller has returned. When
// patience runs out the loop just ends, and Use throws the reason.
Routine UseWhenPossible(const DebugOption& option, std::string value) {
    const double end = Clock::RealTime() + patience;
    while (!option.IsUsable() && Clock::RealTime() < end) co_await NextFrame();
    try {
        option.Use(value);
    } catch (const UsageError& error) {
        Steps::Fail(error.what());
    }
}

const bool isStep = [] {
    const auto read = [](const std::string& rest) -> Steps::Step {
        // "GuideID 1021" is cut at position 7 into "GuideID" and "1021". "JumpLevel" has no space,
        // so the value is empty, which means a click.
        const auto end = std::min(rest.find(' '), rest.size());
        const DebugOption* option = DebugOptions::Find(rest.substr(0, end));
        if (!option) throw UsageError(fmt::format("there is no option \"{}\"", rest.substr(0, end)));
        return [option, value = rest.substr(std::min(end + 1, rest.size()))] {
            return UseWhenPossible(*option, value);
        };
    };
    Steps::Register("option GuideID 1021", read,
                    "writes into an option of the panel, or clicks it: option JumpLevel");
    return true;
}();

}  // namespace

// Nobody can do anything for somebody who is just on his way.
static bool IsTravelling() {
    return !SceneFsm::HasInstance() || SceneFsm::Instance().GetCurrSceneType() == SceneType::Loading ||
           UITransitionController::CurInstance();
}

bool DebugOption::IsUsable() const {
    // Only actions wait for the journey to end; values can be written meanwhile.
    if (std::holds_alternative<Action>(what) && IsTravelling()) return false;
    if (traits & InLevel) return SceneFsm::IsInLevel();
    if (traits & InRoom) return RoomManager::Instance().CurrentInRoom();
    return true;
}

void DebugOption::Use(const std::string& value) const {
    if (!IsUsable()) throw UsageError(fmt::format("{} does nothing here", name));
    try {
        std::visit([&](const auto& kind) { Write(kind, value); }, what);
    } catch (const std::invalid_argument& error) {
        throw UsageError(fmt::format("{}: {}", name, error.what()));
    }
}

DebugOptions::DebugOptions(std::string_view group, std::span<const DebugOption> options)
    : group(group), options(options) {
    // Checked before this group is entered, or each option would find itself.
    for (const DebugOption& option : options)
        if (Find(option.name)) throw std::logic_error(fmt::format("two options are called {}", option.name));
    Groups().push_back(this);
}

const std::vector<const DebugOptions*>& DebugOptions::All() { return Groups(); }

const DebugOption* DebugOptions::Find(std::string_view name) {
    for (const DebugOptions* group : Groups()) {
        const auto option = std::ranges::find(group->options, name, &DebugOption::name);
        if (option != group->options.end()) return &*option;
    }
    return nullptr;
}
