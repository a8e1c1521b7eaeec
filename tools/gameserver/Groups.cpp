/*
 * Divides players among the groups named in a JSON document and tells the game which values their
 * group gets. Both request handlers read the document anew through AllModules, so an edit counts
 * from the next request. GroupOf chooses a number and keeps it in the table test_groups, where
 * later requests find it. TestGroupOf turns the first number it gets into a name, which the second
 * handler sends and other code can ask for.
 */
#include "Groups.h"

#include <iostream>
#include <iterator>
#include <nlohmann/json.hpp>

#include "GameServer.h"
#include "engine/data/NumberIn.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/remote_config.pb.h"

using namespace QuorraKit::Network::API::Protocol;
using Json = nlohmann::ordered_json;

namespace {

// {"globaldata": {"version": 1, "groups": {"1": {}, "2": {"InGameHint1Time": 10}}}}: what each group of
// players gets in the place of the game's own values. To be changed by hand while the server runs.
Json AllModules(const GameServer& server) {
    // The last two arguments make a syntax error throw and let the document hold comments. An
    // empty text gives no modules instead of an error.
    const std::string text = server.Document("groups");
    return text.empty() ? Json::object() : Json::parse(text, nullptr, true, true);
}

// Players take turns, and each finds his group again, whatever device he asks from and whoever has changed
// the document since; only a group that has gone is given anew. 0 where there are none.
std::uint32_t GroupOf(GameServer& server, const std::string& name, const Json& module, std::uint64_t player) {
    const Json& groups = module.at("groups");
    // Player 0 gets no group. This also keeps `player - 1` below from wrapping around to a huge
    // number.
    if (groups.empty() || !player) return 0;
    const auto given = server.Memory().Run("SELECT number FROM test_groups WHERE module = ? AND player = ?",
                                           {name, std::int64_t(player)});
    // A stored number counts only while the document still has a group of that name; otherwise the
    // player goes on to be given another.
    if (!given.empty() && groups.contains(std::to_string(given.front().Number(0))))
        return std::uint32_t(given.front().Number(0));
    // ordered_json keeps the order of the document, so the index means the same group until
    // somebody edits it. With the groups "1" and "2", player 1 gets index 0 and "1", player 2 gets
    // "2", and player 3 gets (3 - 1) % 2 = 0, so "1" again.
    const std::string& next = std::next(groups.begin(), std::ptrdiff_t((player - 1) % groups.size())).key();
    const auto group = NumberIn<std::uint32_t>(next).value_or(0);
    // REPLACE, because a row with a vanished group may still be there under the same module and
    // player.
    server.Memory().Run("INSERT OR REPLACE INTO test_groups VALUES (?, ?, ?)",
                        {name, std::int64_t(player), std::int64_t(group)});
    return group;
}

}  // namespace

// A slip of the pen in the document must not keep players out.
std::string TestGroupOf(GameServer& server, std::uint64_t player) {
    try {
        const Json modules = AllModules(server);
        // The first module in the document that has a group for him decides, and the loop ends
        // there: group 2 of "globaldata" gives "globaldata_2".
        for (const auto& [name, module] : modules.items())
            if (const std::uint32_t group = GroupOf(server, name, module, player))
                return name + '_' + std::to_string(group);
    } catch (const Json::exception& error) {
        std::cerr << "groups.json: " << error.what() << std::endl;
    }
    return {};
}

static const Topic groups([](GameServer& server) {
    server.Memory().Run(
        "CREATE TABLE IF NOT EXISTS test_groups (module, player, number, PRIMARY KEY (module, player))");
    server.BeginDocument(
        "groups", R"({"globaldata": {"version": 1, "groups": {"1": {}, "2": {"InGameHint1Time": 10}}}})");

    server.On<CGetSegmentationConfig, SGetSegmentationConfig>(
        [&](const CGetSegmentationConfig& request, SGetSegmentationConfig& answer, const Visitor& visitor) {
            const Json modules = AllModules(server);
            for (const std::string& name : request.config_key()) {
                const auto module = modules.find(name);
                if (module == modules.end()) continue;
                // A group named in the request goes before the player's own, and isn't stored: his
                // next request without one finds his own group again.
                const auto wanted = request.config_group_id().find(name);
                const std::uint32_t group = wanted == request.config_group_id().end()
                                                ? GroupOf(server, name, *module, visitor.player)
                                                : wanted->second;
                // A group that the document lacks leaves this module out of the answer, and the
                // others still get theirs.
                const auto document = module->at("groups").find(std::to_string(group));
                if (document == module->at("groups").end()) continue;
                const auto version = module->at("version").get<std::uint32_t>();
                (*answer.mutable_group_id_data())[name] = group;
                (*answer.mutable_config_data())[name] = document->dump();
                (*answer.mutable_version_code())[name].set_android_version(version);
                (*answer.mutable_version_code())[name].set_ios_version(version);
            }
            return SUCCESS;
        });
    server.On<CGetTestGroups, SGetTestGroups>(
        [&](const CGetTestGroups&, SGetTestGroups& answer, const Visitor& visitor) {
            const std::string group = TestGroupOf(server, visitor.player);
            if (!group.empty()) answer.add_group_ids(group);
            return SUCCESS;
        });
});
