#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

// A social network, as far as the game needs one. What stands behind it differs from platform to platform,
// and may be none at all. Whoever asks gets one answer, on the main thread and never inside his call.
class SocialNetwork {
public:
    // Proves who has signed in, and what he allows. No log tells it.
    struct Token {
        std::string text, userId;
        std::int64_t expires = 0;  // Milliseconds since 1970, UTC.
        std::vector<std::string> permissions;
    };
    struct Result {
        bool isCancelled = false;
        std::string error;  // Empty when all went well.
        std::string text;   // What the network says, as JSON.
    };
    using Answered = Callback<const Result&>;
    using Parameters = std::map<std::string, std::string>;

    virtual ~SocialNetwork() = default;

    // Gets the network ready. `gameShown` hears false when it covers the game, and true when it has gone.
    virtual void Initialize(Callback<> initialized, Callback<bool> gameShown) = 0;
    virtual bool IsInitialized() const = 0;
    virtual std::string AppId() const = 0;
    virtual void ActivateApp() = 0;

    // Lets the player sign in and allow these things.
    virtual void LogIn(const std::vector<std::string>& permissions, Answered answered) = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual std::optional<Token> CurrentToken() const = 0;

    // Some of what the player has allowed ends after a while, though his token still holds.
    virtual bool IsDataAccessExpired() const = 0;
    virtual void ReauthorizeDataAccess(Callback<> over) = 0;

    // Asks for something of the network's, such as "me/friends". With `form` it is sent there.
    virtual void Graph(const std::string& path, Answered answered, const Parameters& form = {}) = 0;

    // What the network's own advertisements have led to.
    virtual void LogEvent(const std::string& name, double value, const Parameters& parameters) = 0;
    virtual void LogPurchase(double price, const std::string& currency, const Parameters& parameters) = 0;

    // ---- Spare: the game does without these ----

    virtual void LogOut() = 0;
    // Lets the player invite somebody, or show his friends something. A message has a link, a picture and
    // words.
    virtual void RequestApp(const std::string& message, Answered answered) = 0;
    virtual bool ShareMessage(const Parameters& message) = 0;
    virtual void ShareLink(const std::string& link, const std::string& title, const std::string& description,
                           const std::string& picture) = 0;
};
