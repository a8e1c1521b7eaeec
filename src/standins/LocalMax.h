#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/objects/Ref.h"
#include "engine/time/Routine.h"
#include "plugins/ads/MaxSdk.h"

enum class AdMood {
    Play,
    BeMissing,
    Refuse,      // To be shown.
    ComeLate,    // When nobody waits for it any more.
    CloseEarly,  // By itself, before it pays.
    Vanish,      // Without a word.
    BeSilent,    // Never appear, and never answer.
    ReportTwice
};
NAMES(AdMood, Play, BeMissing, Refuse, ComeLate, CloseEarly, Vanish, BeSilent, ReportTwice)

// Advertisements for those who develop or try out the game: for a cup of cocoa or a nap. The game draws them,
// above everything, and can't be touched below them. "Settings/LocalAds" says how they behave.
class LocalMax : public MaxSdk, public Object {
public:
    LocalMax();

    struct Behaviour {
        AdMood LocalAds = AdMood::Play;
        FIELDS(Behaviour, LocalAds)
    };
    static Behaviour behaviour;          // Can be changed while the game runs.
    static constexpr float Seconds = 5;  // How long the player watches to be paid.

    void InitializeSdk(const std::string& key, std::function<void(const MaxReport&)> listener) override;
    void SetUserId(const std::string&) override {}
    void Load(AD_Type kind, const std::string& adUnitId) override;
    bool IsReady(AD_Type kind, const std::string&) const override { return isLoaded_.at(kind); }
    void Show(AD_Type kind, const std::string& adUnitId, const std::string& placement) override;

    void Create(AD_Type kind, const std::string& adUnitId) override;

    // ---- Spare: the game does without these ----

    void SetShown(AD_Type kind, const std::string&, bool isShown) override;
    void UpdatePosition(AD_Type kind, const std::string&, Vec2 place) override;
    void SetBannerWidth(const std::string&, float width) override;
    void SetMuted(bool muted) override { isMuted_ = muted; }
    bool IsMuted() const override { return isMuted_; }
    void SetTestDeviceAdvertisingIdentifiers(const std::vector<std::string>&) override {}  // All are.

private:
    // A banner or a rectangle. What the game wants of it before it is there holds then.
    struct Poster {
        MaxReport ad;
        bool isMade = false, isShown = false;
        std::optional<Vec2> place;
        std::optional<float> width;
        Ref<SceneObject> object;
    };
    void Hang(Poster& poster);

    Routine Begin();
    Routine Answer(MaxReport ad);
    Routine Cover(MaxReport ad);
    void Tell(MaxReport ad, MaxReport::What what) const;

    std::function<void(const MaxReport&)> listener_;
    std::map<AD_Type, bool> isLoaded_{{AD_Type::RewardVideo, false}, {AD_Type::Interstitial, false}};
    std::map<AD_Type, Poster> posters_;
    bool isNap_ = false;  // Cocoa and nap take turns.
    bool isMuted_ = false;
    RoutineList routines_;
};
