#include <fmt/chrono.h>
#include <fmt/format.h>
#include <google/protobuf/text_format.h>

#include <ctime>
#include <fstream>
#include <optional>

#include "GameServer.h"
#include "protocol/account.pb.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/rovanti_bi.pb.h"

using namespace QuorraKit::Network::API::Protocol;
using google::protobuf::Message;

namespace {

// Receipts, tokens and links open doors: of them only the length is shown.
void Cover(std::string& secret) {
    if (!secret.empty()) secret = fmt::format("({} letters)", secret.size());
}

void CoverSecrets(BiEventCommon& event) {
    if (event.has_iap_detail() && event.iap_detail().iap_step() == BiEventCommon::IAP_STEP_CALLBACK)
        Cover(*event.mutable_iap_detail()->mutable_data());
    const auto type = event.common_game_event().common_game_event_type();
    if (type == BiEventCommon::COMMON_GAME_EVENT_TYPE_FIREBASE_ID_UPDATED ||
        type == BiEventCommon::COMMON_GAME_EVENT_TYPE_ADJUST_ID_UPDATED ||
        type == BiEventCommon::COMMON_GAME_EVENT_TYPE_DEEP_LINK)
        for (std::string& text : *event.mutable_common_game_event()->mutable_params()) Cover(text);
}

// Like ShortDebugString, but with the names that stand for 0, such as GAME_EVENT_LAUNCH_APP.
std::string Words(const Message& message) {
    using google::protobuf::FieldDescriptor;
    const auto& type = *message.GetDescriptor();
    const auto& values = *message.GetReflection();
    std::string text;
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor* field = type.field(i);
        const bool isNamed = field->type() == FieldDescriptor::TYPE_ENUM && !field->containing_oneof();
        if (!field->is_repeated() && field->message_type()) {
            if (values.HasField(message, field))
                text += fmt::format("{} {{ {}}} ", field->name(), Words(values.GetMessage(message, field)));
            continue;
        }
        const int count = field->is_repeated() ? values.FieldSize(message, field)
                                               : isNamed || values.HasField(message, field);
        for (int item = 0; item < count; ++item) {
            std::string value;
            google::protobuf::TextFormat::PrintFieldValueToString(message, field,
                                                                  field->is_repeated() ? item : -1, &value);
            text += fmt::format("{}: {} ", field->name(), value);
        }
    }
    return text;
}

// What an event says, for people; none when it can't be read.
std::optional<std::string> TextOf(const BiEvent& event) {
    if (event.payload_type() == "BiEventRovanti") {
        BiEventRovanti game;
        if (game.ParseFromString(event.payload())) return Words(game);
    } else if (event.payload_type() == "BiEventCommon") {
        BiEventCommon common;
        if (!common.ParseFromString(event.payload())) return {};
        CoverSecrets(common);
        return Words(common);
    }
    return {};
}

// The groups that the makers have put the player in, with what they change: " 5 globaldata=2".
std::string GroupsOf(const BiEvent::Common& facts) {
    std::string groups = facts.abtests().empty() ? "" : " " + facts.abtests();
    for (const auto& [module, group] : facts.user_groups()) groups += fmt::format(" {}={}", module, group);
    return groups;
}

// Before he logs in, a player has no number yet. The beginning of his device's tells him from the others
// there.
std::string WhoIs(const BiEvent::Common& facts) {
    return facts.player_id() ? std::to_string(facts.player_id()) : "device-" + facts.device_id().substr(0, 6);
}

// Whether the server hasn't had this one before. A device that hears no answer sends its events again.
bool Keep(Database& memory, const BiEvent::Common& facts, const std::string& text) {
    return !memory
                .Run("INSERT OR IGNORE INTO events VALUES (?, ?, ?, ?, ?) RETURNING sequence",
                     {facts.device_id(), std::int64_t(facts.created_at()), std::int64_t(facts.sequence()),
                      std::int64_t(facts.player_id()), text})
                .empty();
}

}  // namespace

// What players do. The table has it for questions, and "events.txt" for whoever wants to look on.
static const Topic events([](GameServer& server) {
    Database& memory = server.Memory();
    memory.Run(
        "CREATE TABLE IF NOT EXISTS events (device, created_at, sequence, player, event, "
        "PRIMARY KEY (device, created_at, sequence))");

    server.On<CSendEvents, SSendEvents>(
        [&server, &memory](const CSendEvents& request, SSendEvents&, const Visitor&) {
            std::vector<std::string> texts;
            for (const BiEvent& event : request.bi_events()) {
                const auto text = TextOf(event);
                if (!text || event.common().device_id().empty()) return PARAMETER_ERROR;
                texts.push_back(*text);
            }
            const auto now = fmt::localtime(std::time_t(GameServer::Now() / 1000));
            std::string lines;
            for (int i = 0; i < request.bi_events_size(); ++i) {
                const BiEvent::Common& facts = request.bi_events(i).common();
                const std::string& text = texts[std::size_t(i)];
                if (Keep(memory, facts, text))
                    lines += fmt::format("{:%Y-%m-%d %H:%M:%S} {} {}{} {}\n", now, WhoIs(facts),
                                         facts.sequence(), GroupsOf(facts), text);
            }
            std::ofstream(server.Folder() / "events.txt", std::ios::app) << lines;
            return SUCCESS;
        });
});

// Where a push finds a player: on the device that has told it last.
static const Topic pushes([](GameServer& server) {
    Database& memory = server.Memory();
    memory.Run("CREATE TABLE IF NOT EXISTS push_tokens (player INTEGER PRIMARY KEY, token)");

    server.On<CBindFirebase, SBindFirebase>(
        [&memory](const CBindFirebase& request, SBindFirebase&, const Visitor& visitor) {
            if (request.firebase_instance_id().empty()) return PARAMETER_ERROR;
            memory.Run("INSERT OR REPLACE INTO push_tokens VALUES (?, ?)",
                       {std::int64_t(visitor.player), request.firebase_instance_id()});
            return SUCCESS;
        });
});
