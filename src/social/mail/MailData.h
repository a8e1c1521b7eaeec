#pragma once

#include <string>
#include <vector>

#include "storage/resources/ResData.h"

// A letter in the mailbox: some words, and what comes with them.
class MailData {
public:
    virtual ~MailData() = default;
    virtual std::string GetID() const = 0;  // "RoomReward_40011", "Server_hello"
    virtual std::string GetTitle() const = 0;
    virtual std::string GetContent() const = 0;
    virtual std::vector<ResData> GetRewards() const = 0;
    bool HasReward() const { return !GetRewards().empty(); }

    // The text of the button that takes it; empty for the usual one.
    virtual std::string ButtonTextKey() const { return {}; }
    // Where a letter leads that brings nothing.
    virtual bool HasLink() const { return false; }
    virtual void Jump2Link() const {}
};
