#pragma once

#include <string>
#include <utility>

#include "core/events/BaseEvent.h"

// There is news in a letter: the main screen opens the letters.
class PopAnnouncementEvent : public BaseEvent {
public:
    explicit PopAnnouncementEvent(std::string mailId)
        : BaseEvent("POP_ANNOUNCEMENT"), MailId(std::move(mailId)) {}
    std::string MailId;
};
