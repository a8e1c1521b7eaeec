#pragma once

#include "engine/data/Fields.h"
#include "plugins/SocialNetwork.h"

struct LocalMember;

// How the social network behaves when somebody signs in.
enum class SignInMood { Asks, Refuses, Fails, IsSilent };
NAMES(SignInMood, Asks, Refuses, Fails, IsSilent)

// A social network for those who develop or try out the game: four people who are each other's friends. It
// asks with a window of the game's who of them the player is, and remembers that on this device for sixty
// days.
class LocalSocialNetwork : public SocialNetwork, public Object {
public:
    using Mood = SignInMood;
    inline static Mood mood = Mood::Asks;  // Can be changed while the game runs.

    void Initialize(Callback<> initialized, Callback<bool> gameShown) override;
    bool IsInitialized() const override { return isInitialized_; }
    std::string AppId() const override { return "local"; }
    void ActivateApp() override {}

    void LogIn(const std::vector<std::string>& permissions, Answered answered) override;
    void LogOut() override;
    bool IsLoggedIn() const override { return Me(); }
    std::optional<Token> CurrentToken() const override;
    bool IsDataAccessExpired() const override { return false; }
    void ReauthorizeDataAccess(Callback<> over) override;

    void Graph(const std::string& path, Answered answered, const Parameters& form) override;
    void RequestApp(const std::string& message, Answered answered) override;
    bool ShareMessage(const Parameters&) override { return false; }
    void ShareLink(const std::string&, const std::string&, const std::string&, const std::string&) override {}
    void LogEvent(const std::string&, double, const Parameters&) override {}
    void LogPurchase(double, const std::string&, const Parameters&) override {}

private:
    // The member who has signed in; none when nobody has.
    const LocalMember* Me() const;

    bool isInitialized_ = false;
};
