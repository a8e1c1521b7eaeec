#include <fmt/format.h>

#include <charconv>
#include <map>
#include <variant>

#include "engine/system/Program.h"

namespace {

using Read = std::function<void(const std::string& value)>;
using Set = std::function<void()>;
using Known = std::map<std::string, std::variant<Read, Set>>;

Known& GameOptions() {
    static Known options;
    return options;
}

void Add(const std::string& name, std::variant<Read, Set> option) {
    if (!GameOptions().emplace(name, std::move(option)).second)
        throw std::logic_error(fmt::format("the option {} is registered twice", name));
}

// A whole number from 1 up to a limit.
long Count(const std::string& option, std::string_view text, long highest) {
    long number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size() && number >= 1 && number <= highest)
        return number;
    throw UsageError(fmt::format("{}: \"{}\" is no number from 1 to {}", option, text, highest));
}

void ReadSize(const std::string& value, Options& options) {
    const auto cross = value.find('x');
    if (cross == value.npos) throw UsageError(fmt::format("--size: \"{}\" is no size like 1365x768", value));
    options.width = int(Count("--size", std::string_view(value).substr(0, cross), 8192));
    options.height = int(Count("--size", std::string_view(value).substr(cross + 1), 8192));
}

}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    Known known = {
        {"--headless", Set([&] { options.headless = true; })},
        {"--frames", Read([&](auto& value) { options.frames = Count("--frames", value, 1'000'000'000); })},
        {"--screenshot", Read([&](auto& value) { options.screenshot = value; })},
        {"--data", Read([&](auto& value) { options.data = value; })},
        {"--content", Read([&](auto& value) { options.content = value; })},
        {"--settings", Read([&](auto& value) { options.settings.push_back(value); })},
        {"--steps", Read([&](auto& value) { options.steps = value; })},
        {"--link", Read([&](auto& value) { options.link = value; })},
        {"--size", Read([&](auto& value) { ReadSize(value, options); })},
    };
    known.insert(GameOptions().begin(), GameOptions().end());

    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument) {
        // So a desktop starts the game for a link that was clicked.
        const auto link = argument->find("://") != argument->npos ? known.find("--link") : known.end();
        if (link != known.end()) {
            std::get<Read>(link->second)(*argument);
            continue;
        }
        const auto option = known.find(*argument);
        if (option == known.end()) throw UsageError(fmt::format("unknown option \"{}\"", *argument));
        if (const Set* set = std::get_if<Set>(&option->second)) {
            (*set)();
            continue;
        }
        if (++argument == arguments.end() || argument->empty() || argument->starts_with("--"))
            throw UsageError(fmt::format("{}: a value is missing", option->first));
        std::get<Read>(option->second)(*argument);
    }
    return options;
}

void Options::Register(std::string name, Read read) { Add(name, std::move(read)); }
void Options::Register(std::string name, Set set) { Add(name, std::move(set)); }
