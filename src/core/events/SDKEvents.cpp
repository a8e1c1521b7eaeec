/*
 * Copies three named values of a link into fields and keeps them all in rawData.
 */
#include "core/events/SDKEvents.h"

DeepLinkEvent& DeepLinkEvent::Data(std::map<std::string, std::string> values) {
    for (const auto& [field, name] : {std::pair{&route, "route"}, {&title, "title"}, {&content, "content"}})
        if (const auto value = values.find(name); value != values.end()) *field = value->second;
    // Moved last, because the loop still reads the values.
    rawData = std::move(values);
    return *this;
}
