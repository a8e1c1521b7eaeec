/*
 * Turns the exception being handled into a log line and a CaughtError for one replaceable
 * listener. LogCaught rethrows it to learn its type, so it must be called while an exception is
 * being handled; otherwise the bare throw ends the program.
 */
#include "engine/objects/Callback.h"

#include <cxxabi.h>
#include <fmt/format.h>

#include <cstdlib>
#include <memory>
#include <mutex>
#include <typeinfo>

#include "engine/objects/CaughtErrors.h"
#include "engine/system/Log.h"

namespace {

std::mutex listenerLock;
std::function<void(const CaughtError&)> caughtListener;

void TellListener(const CaughtError& error) {
    // Copied under the lock but called without it, so a listener may itself call SetCaughtListener
    // without a deadlock.
    std::unique_lock lock(listenerLock);
    const auto listener = caughtListener;
    lock.unlock();
    if (!listener) return;
    try {
        listener(error);
    } catch (...) {
        // Reported as well, this error would come here again, without end.
    }
}

}  // namespace

void SetCaughtListener(std::function<void(const CaughtError&)> listener) {
    const std::lock_guard lock(listenerLock);
    caughtListener = std::move(listener);
}

std::string ErrorKind(const std::exception& error) {
    const char* name = typeid(error).name();
    // The demangled name is allocated with malloc, hence free; if demangling fails, the raw name
    // serves.
    const std::unique_ptr<char, void (*)(void*)> readable(
        abi::__cxa_demangle(name, nullptr, nullptr, nullptr), std::free);
    return readable ? readable.get() : name;
}

void LogCaught(const char* where) {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{} failed: {}", where, error.what()));
        TellListener({ErrorKind(error), error.what(), where});
    } catch (...) {
        Log::Error(fmt::format("{} failed", where));
        TellListener({.where = where});
    }
}
