/*
 * Turns the command line into an Options value through a table that leads from an option's name to
 * what it does. The table joins the options that were registered with those built in here, whose
 * functions write straight into the Options object they were made for. Help walks the same table,
 * so what is accepted and what is listed stay the same. Registration has to come before Parse,
 * which copies the registered options when it starts.
 */
#include <fmt/format.h>

#include <map>
#include <variant>

#include "engine/data/NumberIn.h"
#include "engine/system/Program.h"

namespace {

using Read = std::function<void(const std::string& value)>;
using Set = std::function<void()>;

// What `use` holds decides the syntax: a Read takes the next argument as its value, a Set stands
// alone.
struct Option {
    std::string usage, help;
    std::variant<Read, Set> use;
};
using Known = std::map<std::string, Option>;  // By name: "--size".

void Add(Known& known, const std::string& usage, std::string help, std::variant<Read, Set> use) {
    // "--frames N" is filed under "--frames"; without a space, the whole text is the name.
    const std::string name = usage.substr(0, usage.find(' '));
    if (!known.emplace(name, Option{usage, std::move(help), std::move(use)}).second)
        throw std::logic_error(fmt::format("the option {} is registered twice", name));
}

Known& GameOptions() {
    // Made on the first call, so that static initializers elsewhere can register, whatever their
    // order.
    static Known options;
    return options;
}

// A whole number from 1 up to a limit.
long Count(const std::string& option, std::string_view text, long highest) {
    if (const auto number = NumberIn<long>(text); number && *number >= 1 && *number <= highest)
        return *number;
    throw UsageError(fmt::format("{}: \"{}\" is no number from 1 to {}", option, text, highest));
}

// In "1365x768" the cross is at 4: the letters before it give the width 1365, those after it the
// height 768.
void ReadSize(const std::string& value, Options& options) {
    const auto cross = value.find('x');
    if (cross == value.npos) throw UsageError(fmt::format("--size: \"{}\" is no size like 1365x768", value));
    options.width = int(Count("--size", std::string_view(value).substr(0, cross), 8192));
    options.height = int(Count("--size", std::string_view(value).substr(cross + 1), 8192));
}

Known AllOptions(Options& options) {
    // A copy, so that the built-in options, bound to one Options object, stay out of the lasting
    // table. A registered option with a built-in name therefore throws here, not when it is
    // registered.
    Known known = GameOptions();
    const auto read = [&](const char* usage, const char* help, Read use) { Add(known, usage, help, use); };
    Add(known, "--headless", "no window, no sound; frames of 1/60 s, as fast as they can be computed",
        Set([&] { options.headless = true; }));
    read("--frames N", "ends after N frames; without it, a headless run ends with its steps",
         [&](auto& value) { options.frames = Count("--frames", value, 1'000'000'000); });
    read("--screenshot FILE", "the last frame as PNG", [&](auto& value) { options.screenshot = value; });
    read("--data DIR", "where the game keeps what it writes", [&](auto& value) { options.data = value; });
    read("--content DIR", "where the packed content lies", [&](auto& value) { options.content = value; });
    read("--settings FILE", "JSON that is laid over the packed settings",
         [&](auto& value) { options.settings.push_back(value); });
    read("--steps FILE", "taps and waits, one a line", [&](auto& value) { options.steps = value; });
    read("--link ADDRESS", "opens the game as this link would", [&](auto& value) { options.link = value; });
    read("--size WxH", "size of window or picture; else 1365x768, or as large as the player left it",
         [&](auto& value) { ReadSize(value, options); });
    return known;
}

}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    const Known known = AllOptions(options);
    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        // That is how a desktop starts the game for a link that was clicked.
        if (argument->find("://") != argument->npos) {
            options.link = *argument;
            continue;
        }
        const auto option = known.find(*argument);
        if (option == known.end())
            throw UsageError(fmt::format("unknown option \"{}\": --help names all", *argument));
        if (const Set* set = std::get_if<Set>(&option->second.use)) {
            (*set)();
            continue;
        }
        // Moves on to the value, so an address after "--link" isn't looked at again as a bare one.
        // In "--data --headless" the value counts as missing.
        if (++argument == arguments.end() || argument->empty() || argument->starts_with("--"))
            throw UsageError(fmt::format("{}: a value is missing", option->first));
        std::get<Read>(option->second.use)(*argument);
    }
    return options;
}

void Options::Register(const std::string& usage, std::string help, Read read) {
    Add(GameOptions(), usage, std::move(help), std::move(read));
}

void Options::Register(const std::string& usage, std::string help, Set set) {
    Add(GameOptions(), usage, std::move(help), std::move(set));
}

std::string Options::Help() {
    // Only there for the functions to refer to; none of them is called.
    Options options;
    std::string text;
    for (const auto& [name, option] : AllOptions(options))
        text += fmt::format("  {:<20}{}\n", option.usage, option.help);
    // A usage of more than 20 letters isn't cut, but pushes its help to the right.
    return text;
}
