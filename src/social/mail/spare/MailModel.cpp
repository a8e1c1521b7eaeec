/*
 * Looks through the current mailbox for a letter whose dynamic type is RoomRewardMail.
 */
#include "social/mail/MailModel.h"

#include <algorithm>

#include "home/tables/RoomRewardMail.h"

bool MailModel::HasRewardMail() const {
    return std::ranges::any_of(MailList(), [](const Letter& mail) {
        return dynamic_cast<const RoomRewardMail*>(mail.get()) != nullptr;
    });
}
