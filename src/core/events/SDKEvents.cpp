#include "core/events/SDKEvents.h"

#include "util/DebugUtil.h"

AdsOnCurrencySpend& AdsOnCurrencySpend::Data(std::string currency, int spent) {
    DebugUtil::Log("AdsOnCurrencySpend : {0} {1}", currency, spent);
    name = std::move(currency);
    cut = std::max(spent, 0);
    return *this;
}

DeepLinkEvent& DeepLinkEvent::Data(std::map<std::string, std::string> values) {
    for (const auto& [field, name] : {std::pair{&route, "route"}, {&title, "title"}, {&content, "content"}})
        if (const auto value = values.find(name); value != values.end()) *field = value->second;
    rawData = std::move(values);
    return *this;
}
