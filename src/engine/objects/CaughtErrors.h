#pragma once

#include <exception>
#include <functional>
#include <string>

// What LogCaught reports, for whoever wants to know more of it than a line in the log.
struct CaughtError {
    std::string kind;     // "std::runtime_error"; empty when it was no std::exception.
    std::string message;  // What it says of itself.
    std::string where;    // In which piece of foreign code.
};

// Replaces the one who hears of each, on the thread where it was caught. What he throws is dropped.
void SetCaughtListener(std::function<void(const CaughtError&)> listener);

// The name of an error's class, as its author wrote it.
std::string ErrorKind(const std::exception& error);
