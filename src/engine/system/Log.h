#pragma once

#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

// What the program says of itself, from any thread. Nothing is written until a handler is set, except errors,
// which go to standard error.
namespace Log {

void Info(std::string_view line);
void Warning(std::string_view line);
void Error(std::string_view line);
void Write(LogLevel level, std::string_view line);

using Handler = std::function<void(LogLevel, const std::string& line)>;
// Replaces the handler and gives back the old one. It is called from the thread that logs, one call at a
// time.
Handler SetHandler(Handler handler);

}  // namespace Log
