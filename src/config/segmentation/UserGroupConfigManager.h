#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

namespace QuorraKit::Network::API::Protocol {
class CGetSegmentationConfig;
class SGetSegmentationConfig;
}  // namespace QuorraKit::Network::API::Protocol

// Asks the server for the documents of modules, and writes down which groups the player is in.
class UserGroupConfigManager {
public:
    using Answer = QuorraKit::Network::API::Protocol::SGetSegmentationConfig;
    using Answered = Callback<bool /*success*/, const Answer*>;

    // Those of the groups that the server puts the player into.
    static void Request(const std::vector<std::string>& configNames, Answered answered,
                        bool onlyGroupConfig = false);
    // Those of these groups. Without any, nobody is asked and nothing answered.
    static void Request(const std::map<std::string, std::uint32_t>& configs, Answered answered,
                        bool onlyGroupConfig = false);

    // A question about the player's groups has brought no answer, which nobody but the makers needs to know.
    static void ReportFailure(const std::string& request, const std::string& reason);

private:
    using Question = QuorraKit::Network::API::Protocol::CGetSegmentationConfig;

    static void Send(const Question& question, Answered answered, bool tellsCampaign);
};
