#pragma once

#include <functional>
#include <utility>

#include "engine/data/Fields.h"
#include "plugins/SocialNetwork.h"

struct LocalMember;

// How the social network behaves when somebody signs in. HasNewPassword: whoever has signed in isn't known
// any more until he does so again.
enum class SignInMood { Asks, Refuses, Fails, IsSilent, HasNewPassword };
NAMES(SignInMood, Asks, Refuses, Fails, IsSilent, HasNewPassword)

// A social network for those who develop or try out the game: four people who are each other's friends. It
// asks with a window of the game's who of them the player is, and remembers that on this device for sixty
// days.
class LocalSocialNetwork : public SocialNetwork, public Object {
public:
    using Mood = SignInMood;
    inline static Mood mood = Mood::Asks;  // Can be changed while the game runs.

    // `note` takes one line for whatever the game shares or reports.
    explicit LocalSocialNetwork(std::function<void(const std::string&)> note) : note_(std::move(note)) {}

    void Initialize(Callback<> initialized, Callback<bool> gameShown) override;
    bool IsInitialized() const override { return isInitialized_; }
    std::string AppId() const override { return "local"; }
    void ActivateApp() override {}

    void LogIn(const std::vector<std::string>& permissions, Answered answered) override;
    bool IsLoggedIn() const override { return Me(); }
    std::optional<Token> CurrentToken() const override;
    bool IsDataAccessExpired() const override { return false; }
    void ReauthorizeDataAccess(Callback<> over) override;

    void Graph(const std::string& path, Answered answered, const Parameters& form) override;
    void LogEvent(const std::string& name, double value, const Parameters& parameters) override;
    void LogPurchase(double price, const std::string& currency, const Parameters& parameters) override;

    // ---- Spare: the game does without these ----

    void LogOut() override;
    void RequestApp(const std::string& message, Answered answered) override;
    // It has no messenger.
    bool ShareMessage(const Parameters& message) override;
    void ShareLink(const std::string& link, const std::string& title, const std::string& description,
                   const std::string& picture) override;

private:
    // The member who has signed in; none when nobody has.
    const LocalMember* Me() const;
    static void Answer(const Answered& answered, const Result& result);

    void Note(const std::string& call, const Parameters& parameters) const;

    static constexpr const char* rememberedAs = "LocalSocialNetwork";
    const std::function<void(const std::string&)> note_;
    bool isInitialized_ = false;
};
