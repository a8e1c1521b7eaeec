/*
 * Gathers the questions of all themes, runs them and keeps what they answer. Each theme enters
 * itself in one list while the program starts, and both the page and the step "ask" find it there.
 * A question runs through Ask, its lines come back through Say or Show, and they collect in one
 * list for the page, also when an answer arrives much later.
 */
#include "debug/panel/network/Questions.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>

#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "util/DebugUtil.h"

namespace {

// A static within a function is built at first use. Themes in other files register before main in
// no set order, so a plain global might not exist yet.
std::vector<const Questions*>& Themes() {
    static std::vector<const Questions*> themes;
    return themes;
}

std::vector<std::string> answers;
bool printsAnswers = false;  // Whoever asks in a steps file has no page to look at.

Routine AskOnce(const Question& question, std::string text) {
    printsAnswers = true;
    // A step without a text leaves the field as an earlier step has set it.
    if (!text.empty()) Questions::text = text;
    Questions::Ask(question);
    co_return;
}

const bool isStep = [] {
    const auto read = [](const std::string& rest) -> Steps::Step {
        // "LoginWithEmail mia pw" has its first blank at 14: the name is what stands before it,
        // and "mia pw" goes into the field.
        const auto end = std::min(rest.find(' '), rest.size());
        for (const Questions* theme : Themes())
            for (const Question& question : theme->questions)
                if (question.name == rest.substr(0, end))
                    return [&question, text = rest.substr(std::min(end + 1, rest.size()))] {
                        return AskOnce(question, text);
                    };
        // The name is looked up while the step is read, so a misspelt one fails before anything is
        // asked.
        throw UsageError(fmt::format("nobody can ask \"{}\"", rest.substr(0, end)));
    };
    Steps::Register("ask GetProfile", read,
                    "presses a button of the panel's page \"Network\" and prints what is answered; a text "
                    "goes into the field there");
    return true;
}();

}  // namespace

Questions::Questions(std::string_view theme, std::span<const Question> questions)
    : theme(theme), questions(questions) {
    Themes().push_back(this);
}

const std::vector<const Questions*>& Questions::All() { return Themes(); }

void Questions::Ask(const Question& question) {
    // This catches what is thrown during the call itself, not what a callback throws later.
    try {
        question.ask();
    } catch (const std::exception& error) {
        Say(fmt::format("{}: {}", question.name, error.what()));
    }
}

void Questions::Say(const std::string& line) {
    Show(line);
    // The line is passed as an argument, so that braces in it, as in JSON, aren't taken for a
    // format.
    DebugUtil::Log("{0}", line);
}

void Questions::Show(const std::string& line) {
    answers.push_back(line);
    if (printsAnswers) fmt::print("{}\n", line);
}

const std::vector<std::string>& Questions::Answers() { return answers; }
