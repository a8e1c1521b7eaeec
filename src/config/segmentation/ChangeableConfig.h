#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Fields.h"
#include "framework/Singleton.h"

// Values that the makers change from afar, and the test group that the player is in: one half of the players
// gets something else, and the reports tell what it does. Without the service that brings such values
// everything is as the game says.
class ChangeableConfig : public Singleton<ChangeableConfig> {
public:
    // Asks for values that are newer than twelve hours, or for the latest ones.
    void FetchDataAsync(bool fetchImmediately);
    // Set whenever some have come; whoever looks sets it back.
    bool HasNewRemoteData = false;

    // Says what a value is without the makers, and gives theirs if there is one.
    std::string AddChangeableConfig(const std::string& key, const std::string& value);
    // The makers' value, or else what was said of it; empty for one that nobody knows.
    std::string GetRemoteStringValue(const std::string& key) const;

    // The group that the player is in, across restarts: the server's choice, or else the service's; empty for
    // none.
    std::string GetGroups() const;
    // Whether the server has chosen one.
    bool IsTargetPlayer() const;
    // The server has put the player into a group, or out of it.
    void SetGroupId(const std::string& group);
    // All groups that the player was ever in: "7,12".
    std::string GetGroupsAll() const;

    // What advertisements have to earn with a player in a day, in dollars, before another service hears of
    // it.
    struct TaichiAC25Config {
        std::string app_name, platform = "android", country = "OTHERS";
        std::vector<float> thresholds{0.97f, 0.64f, 0.46f, 0.35f, 0.26f};
        FIELDS(TaichiAC25Config, app_name, platform, country, thresholds)
    };
    // What holds in the player's country.
    TaichiAC25Config GetTaichiAC25Config() const;

    // ---- Spare: the game does without these ----

    static bool EnableDefaultConfig() { return true; }  // Each value has one of the game's own.

private:
    friend class Singleton<ChangeableConfig>;

    void OnFetched();
    void AskForTestGroup(const std::string& groups);
    void TakeThresholds(const std::string& text);
    void UpdateGroupsAll(const std::string& group);

    std::map<std::string, std::string> defaults_;
    // By country in capital letters, or "OTHERS", and by platform.
    std::map<std::string, std::map<std::string, TaichiAC25Config>> taichiAC25Configs_;
};
