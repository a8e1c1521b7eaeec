/*
 * Sends batches of events through APIManager to a server and reads the text file in which the
 * server shows them. Event wraps a payload in an envelope with device, sequence and type, Send
 * waits for the code that answers the batch, and Shown returns the whole file. Both tests compare
 * this file, since the code alone doesn't tell what was written.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

#include "network/APIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "support/Server.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::HasSubstr;
using testing::Not;

class EventsTest : public ServerTest {
protected:
    EventsTest() { Start(); }

    // How the server takes a batch of these.
    static int Send(const std::vector<BiEvent>& events) {
        // Stays empty until one of the two callbacks has run. If neither does in time, the
        // expectation fails and the result is -1.
        std::optional<int> code;
        CSendEvents batch;
        batch.mutable_bi_events()->Assign(events.begin(), events.end());
        APIManager::Instance().Send<CSendEvents, SSendEvents>(
            batch, [&](const SSendEvents&) { code = SUCCESS; },
            [&](ErrorCode refusal, const std::string&, const SSendEvents*) { code = refusal; });
        EXPECT_TRUE(Comes([&] { return code.has_value(); }));
        return code.value_or(-1);
    }
    static BiEvent Event(const BiEventCommon& payload, int sequence) {
        BiEvent event;
        event.mutable_common()->set_device_id("a device");
        event.mutable_common()->set_sequence(std::uint64_t(sequence));
        event.set_payload_type("BiEventCommon");
        event.set_payload(payload.SerializeAsString());
        return event;
    }
    std::string Shown() const {
        // A file that doesn't exist reads as empty text, so "nothing shown" needs no case of its
        // own.
        std::ifstream file(folder / "server/events.txt");
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

TEST_F(EventsTest, AreShownOnceAndWithoutSecrets) {
    BiEventCommon purchase, token;
    purchase.mutable_iap_detail()->set_iap_step(BiEventCommon::IAP_STEP_CALLBACK);
    purchase.mutable_iap_detail()->set_data("a receipt");
    auto& updated = *token.mutable_common_game_event();
    updated.set_common_game_event_type(BiEventCommon::COMMON_GAME_EVENT_TYPE_FIREBASE_ID_UPDATED);
    updated.add_params("a token");
    EXPECT_EQ(Send({Event(purchase, 0), Event(token, 1)}), SUCCESS);
    const std::string shown = Shown();
    // Only the length of a secret is shown: "a receipt" has 9 characters, "a token" has 7.
    EXPECT_THAT(shown, HasSubstr("data: \"(9 letters)\""));
    EXPECT_THAT(shown, HasSubstr("params: \"(7 letters)\""));
    EXPECT_THAT(shown, Not(HasSubstr("a receipt")));
    // The same batch again is answered with success, but the file must not grow.
    EXPECT_EQ(Send({Event(purchase, 0), Event(token, 1)}), SUCCESS);
    EXPECT_EQ(Shown(), shown);
}

TEST_F(EventsTest, ABatchIsTakenAsAWholeOrNotAtAll) {
    BiEvent unreadable = Event({}, 1), unknown = Event({}, 2), nobodys = Event({}, 3);
    // In protobuf this byte announces field 1 with a length, and then the text ends, so the
    // payload can't be parsed.
    unreadable.set_payload("\x0a");
    unknown.set_payload_type("BiEvent");
    nobodys.clear_common();
    // Each wrong event follows a good one. The file stays empty only if the good one is held back
    // as well.
    for (const BiEvent& wrong : {unreadable, unknown, nobodys})
        EXPECT_EQ(Send({Event({}, 0), wrong}), PARAMETER_ERROR);
    EXPECT_EQ(Shown(), "");
}

}  // namespace
