#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// A button of the panel's page "Network". It asks a server or a service, or does what no flow of the game
// does.
struct Question {
    std::string_view name;
    std::function<void()> ask;
};

// The questions of one theme: a table in a file of its own, and nothing else has to know of it.
//
//     const Question questions[] = {{"GetProfile", GetProfile}};
//     const Questions account("Account", questions);
//
// Steps files ask as well: "ask GetProfile".
class Questions {
public:
    Questions(std::string_view theme, std::span<const Question> questions);

    const std::string_view theme;
    const std::span<const Question> questions;

    static const std::vector<const Questions*>& All();
    // Some need a text: a number, or an address. It stands in the page's field.
    inline static std::string text;
    // Asks, and says what goes wrong at once.
    static void Ask(const Question& question);
    // A line of the answer, for the page and the log. No token or secret, and nobody's name.
    static void Say(const std::string& line);
    // The same for the page only.
    static void Show(const std::string& line);
    static const std::vector<std::string>& Answers();
};
