/*
 * Lets a test send requests to the server as if they came from a device, and turns the answer that
 * comes later into a plain return value. Ask waits for the code, the builders below make the ways
 * to log in, and Enter joins both and keeps the token for later requests.
 */
#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>

#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/account.pb.h"
#include "support/Server.h"
#include "util/formats/Sha1.h"

// A device whose requests a test makes up.
class AskingTest : public ServerTest {
protected:
    using CLogin = QuorraKit::Network::API::Protocol::CLogin;
    using SLogin = QuorraKit::Network::API::Protocol::SLogin;

    // The code that a request ends with; the answer is there in any case.
    template <class Answer, class Request>
    int Ask(const Request& request, Answer& answer) {
        // Empty until one of the two callbacks has run. 0 means success, and -1 is returned if no
        // answer came in time.
        std::optional<int> code;
        APIManager::Instance().Send<Request, Answer>(
            request, [&](const Answer& heard) { answer = heard, code = 0; },
            [&](int failure, const std::string&, const Answer* heard) {
                // A failure may come without an answer; an empty one then replaces what the
                // caller's variable held before.
                answer = heard ? *heard : Answer();
                code = failure;
            });
        EXPECT_TRUE(Comes([&] { return code.has_value(); }));
        return code.value_or(-1);
    }
    template <class Answer, class Request>
    int Ask(const Request& request) {
        Answer answer;
        return Ask(request, answer);
    }

    static CLogin Device(const std::string& name, const std::string& secret = "a secret") {
        CLogin request;
        request.set_device_id(name);
        // The checksum covers name and secret together, so the same name with another secret looks
        // like a stranger's device.
        request.set_checksum(Sha1::HashEx(name + secret));
        return request;
    }
    static CLogin Friend(const std::string& token) {
        CLogin request;
        request.set_facebook_token(token);
        return request;
    }
    static CLogin Again(const SLogin& last) {
        CLogin request;
        request.set_refresh_token(last.refresh_token());
        return request;
    }
    // Logs in, and asks as this player from now on.
    SLogin Enter(const CLogin& request) {
        SLogin answer;
        EXPECT_EQ(Ask(request, answer), 0);
        Be(answer);
        return answer;
    }
    // Switches the player without a request, so a test can go back and forth between answers it
    // has kept.
    static void Be(const SLogin& answer) {
        AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
        AccountManager::Instance().token = answer.token();
    }
};
