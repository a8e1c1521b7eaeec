#pragma once

#include "engine/draw/Sprite.h"
#include "social/mail/MailData.h"

struct RoomRewardJson;

// The letter that a room gives when so much of it is furnished.
class RoomRewardMail : public MailData {
public:
    explicit RoomRewardMail(const RoomRewardJson& row) : row_(row) {}

    int ID() const;
    std::string GetID() const override;
    std::string GetTitle() const override;
    std::string GetContent() const override;
    std::vector<ResData> GetRewards() const override;
    SpriteName MailPic() const;
    // Who has written it, and how he looks; 0: nobody.
    int People() const;
    const std::string& PeopleAni() const;

private:
    const RoomRewardJson& row_;
};
