#pragma once

#include <map>
#include <string>

#include "engine/data/Fields.h"

// Which servers the game talks to: the players' own, or those of its makers.
enum class VersionStatus { RELEASE, DEBUG, LOCAL };
NAMES(VersionStatus, RELEASE, DEBUG, LOCAL)

// The settings "Settings/ConfigurationController": servers, login, pages outside the game. Each server has
// two sets of values, and `version` chooses one. Without an address the game is offline. Never log a secret.
class ConfigurationController {
public:
    // Read at the first call, and laid over with the file of --settings. Throws a UsageError for a wrong
    // value there.
    static const ConfigurationController& Instance();
    // Reads them anew.
    static ConfigurationController Read();

    VersionStatus version = VersionStatus::DEBUG;
    std::string API_Config_Class_Name;  // The one table of routes to load; empty: all.
    std::string API_Server_URL_Release, API_Server_URL_Beta;
    std::string API_Server_Secret_Release, API_Server_Secret_Beta;
    int API_Server_Timeout_Release = 15, API_Server_Timeout_Beta = 15;  // Seconds.
    bool Socket_IO_Enabled = false;
    // Stand-ins on this machine for the services of other makers, for whoever develops or tries out the game.
    bool LocalServices = false;
    // What the one that knows it says of where the player came from.
    struct Origin {
        std::string network, campaign;
        FIELDS(Origin, network, campaign)
    } LocalAttribution;
    // What the makers have changed from afar: texts by their keys.
    std::map<std::string, std::string> RemoteValues;
    std::string Res_Server_URL_Release, Res_Server_URL_Beta;
    std::string AesKey;            // Of AESUtils: 16, 24 or 32 bytes.
    std::string PluginsConfigKey;  // Of the file that names the services of other makers: 16 bytes.

    // What a social login asks the player for.
    bool kUserPermissionLoginToken = true, kUserPermissionBasicInfo = true;
    bool kUserPermissionPublish = false, kUserPermissionFriendList = true;

    // Pages outside the game. What leads to one without an address stays hidden.
    std::string UPDATE_URL, PrivacyPolicyURL, TermsOfServiceURL, SupportMail;
    std::string gpstore_url, facebook_url;  // These come before those of the table "globaldata".
    std::string fbAvatarUrl;  // Where a member of the social network shows his face. "{0}" is his number.

    FIELDS(ConfigurationController, version, API_Config_Class_Name, API_Server_URL_Release,
           API_Server_URL_Beta, API_Server_Secret_Release, API_Server_Secret_Beta, API_Server_Timeout_Release,
           API_Server_Timeout_Beta, Socket_IO_Enabled, LocalServices, LocalAttribution, RemoteValues,
           Res_Server_URL_Release, Res_Server_URL_Beta, AesKey, PluginsConfigKey, kUserPermissionLoginToken,
           kUserPermissionBasicInfo, kUserPermissionPublish, kUserPermissionFriendList, UPDATE_URL,
           PrivacyPolicyURL, TermsOfServiceURL, SupportMail, gpstore_url, facebook_url, fbAvatarUrl)

    const std::string& APIServerURL() const { return Chosen(API_Server_URL_Release, API_Server_URL_Beta); }
    // Whether this game has a server at all; whether it can be reached now, APIManager::CanReachServer knows.
    bool HasAPIServer() const { return !APIServerURL().empty(); }
    const std::string& APIServerSecret() const {
        return Chosen(API_Server_Secret_Release, API_Server_Secret_Beta);
    }
    int APIServerTimeout() const { return Chosen(API_Server_Timeout_Release, API_Server_Timeout_Beta); }
    // With "/" at its end; empty when there is none.
    std::string ResServerURL() const;

private:
    void CheckAPIServer() const;
    template <class T>
    const T& Chosen(const T& release, const T& beta) const {
        return version == VersionStatus::RELEASE ? release : beta;
    }
};
