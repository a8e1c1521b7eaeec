#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/objects/Callback.h"

// A service that counts what players do and what goes wrong, and that can reach their devices, as far as the
// game needs one. It calls back on the main thread.
class AnalyticsService {
public:
    // Facts about an event, in their order.
    using Parameters = std::vector<std::pair<std::string, std::variant<std::string, std::int64_t, double>>>;

    // What it tells by itself. None of it comes before it is ready.
    struct Listeners {
        Callback<const std::string& /*problem*/> started;  // Empty: it is ready. Else it stays off.
        Callback<const std::string&> token;                // Pushes find this device by it. It may change.
        Callback<const std::string&> message;              // A push, as JSON.
        Callback<const std::string&> link;                 // One that has opened the game.
    };

    virtual ~AnalyticsService() = default;

    virtual void Start(Listeners listeners) = 0;
    // Says whose events and errors these are.
    virtual void SetUserId(const std::string& id) = 0;
    virtual void LogEvent(const std::string& name, const Parameters& parameters) = 0;
    // Any thread may report an error.
    virtual void RecordError(const std::string& kind, const std::string& message) = 0;

    // ---- Values that the makers change from afar ----

    // Asks for them, unless they are younger than so many hours; tells once whether that went well.
    virtual void FetchValues(int hours, Callback<bool> fetched) = 0;
    // What the last fetch has brought, also before the start; empty and false for all else.
    virtual std::string ValueText(const std::string& key) const = 0;
    virtual bool ValueFlag(const std::string& key) const = 0;
};
