/*
 * Writes each call of the analytics service as a line to `note_` and plays the fetching of remote
 * values on the device. FetchValues copies `values` into the Preferences, and ValueText reads only
 * that copy, so a changed value shows after the next successful fetch.
 */
#include "standins/LocalAnalytics.h"

#include <fmt/format.h>

#include <random>
#include <utility>

#include "core/timers/TimeScheduler.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"

namespace {

constexpr const char* fetchedKey = "LocalAnalytics";

}  // namespace

void LocalAnalytics::Start(Listeners listeners) {
    note_("FireBase Start");
    // The listeners hear on the next frame, when the caller of Start has finished its own work.
    TimeScheduler::NextFrame([listeners = std::move(listeners)] {
        listeners.started("");
        std::random_device chance;
        listeners.token(fmt::format("local-{:08x}{:08x}", chance(), chance()));
    });
}

void LocalAnalytics::SetUserId(const std::string& id) { note_("FireBase SetUserId " + id); }

void LocalAnalytics::LogEvent(const std::string& name, const Parameters& parameters) {
    std::string line = "FireBase LogEvent " + name;
    for (const auto& [key, value] : parameters)
        line += std::visit([&](const auto& known) { return fmt::format(" {}={}", key, known); }, value);
    note_(line);
}

void LocalAnalytics::RecordError(const std::string& kind, const std::string& message) {
    note_(fmt::format("FireBase RecordError {}: {}", kind, message));
}

// ---- Values from afar ----

void LocalAnalytics::FetchValues(int, Callback<bool> fetched) {
    // The callback is dropped here without being called, so the caller waits in vain, as this mode
    // wants.
    if (fetch == Fetch::NeverEnds) return;
    const bool succeeds = fetch == Fetch::Succeeds;
    // A failed fetch leaves the values of the last successful one in place.
    if (succeeds) Preferences::SetText(fetchedKey, Json::Write(values));
    TimeScheduler::NextFrame([fetched = std::move(fetched), succeeds] { fetched(succeeds); });
}

std::string LocalAnalytics::ValueText(const std::string& key) const {
    // Before the first fetch the text is "{}", so no key is found and the answer is empty.
    const auto fetched = Json::Read<decltype(values)>(Preferences::GetText(fetchedKey, "{}"));
    const auto found = fetched.find(key);
    return found == fetched.end() ? "" : found->second;
}
