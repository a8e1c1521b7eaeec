/*
 * Stores what a device reports about its player and hands out the texts of the tests, which are
 * the same for everybody. An update writes the whole message as bytes into the player's one row,
 * and a later request parses these bytes again. The tests come from the document "abtests", which
 * is parsed anew for each request.
 */
#include <nlohmann/json.hpp>

#include "GameServer.h"
#include "protocol/abtest_api.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/personas_api.pb.h"

using namespace QuorraKit::Network::API::Protocol;

// What the server has been told of each player and his device, and what is tried out on all of them.
static const Topic personas([](GameServer& server) {
    server.Memory().Run("CREATE TABLE IF NOT EXISTS personas (player PRIMARY KEY, told)");
    // A text for each test: {"first_evening": "two_lamps"}
    server.BeginDocument("abtests", R"({"first_evening": "two_lamps"})");

    server.On<CGetPersonas, SGetPersonas>([&](const CGetPersonas&, SGetPersonas& answer,
                                              const Visitor& visitor) {
        const auto told =
            server.Memory().Run("SELECT told FROM personas WHERE player = ?", {std::int64_t(visitor.player)});
        // Without a row the message stays empty, so a new player gets one with nothing but his id.
        if (!told.empty()) answer.mutable_personas()->ParseFromString(told.front().Text(0));
        // Comes after the parsing, so that the visitor's id replaces whatever id the device had
        // put into its message.
        answer.mutable_personas()->set_player_id(visitor.player);
        return SUCCESS;
    });
    server.On<CUpdatePersonas, SUpdatePersonas>(
        [&](const CUpdatePersonas& request, SUpdatePersonas& answer, const Visitor& visitor) {
            // Nothing is merged: a field that the new message lacks is gone from the row.
            server.Memory().Run("INSERT OR REPLACE INTO personas VALUES (?, ?)",
                                {std::int64_t(visitor.player), request.personas().SerializeAsString()});
            *answer.mutable_personas() = request.personas();
            return SUCCESS;
        });
    server.On<CGetABTestConfig, SGetABTestConfig>(
        [&](const CGetABTestConfig&, SGetABTestConfig& answer, const Visitor&) {
            const auto tests = nlohmann::json::parse(server.Document("abtests"), nullptr, true, true);
            for (const auto& [test, text] : tests.items())
                (*answer.mutable_abtest_config())[test].set_payload(text.get<std::string>());
            return SUCCESS;
        });
});
