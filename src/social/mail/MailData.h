#pragma once

#include <string>
#include <vector>

#include "storage/resources/ItemData.h"

// A letter in the mailbox: some words, and what comes with them.
class MailData {
public:
    virtual ~MailData() = default;
    virtual std::string GetID() const = 0;  // "RoomReward_40011"
    virtual std::string GetTitle() const = 0;
    virtual std::string GetContent() const = 0;
    virtual std::vector<ItemData> GetRewards() const = 0;
    bool HasReward() const { return !GetRewards().empty(); }
};
