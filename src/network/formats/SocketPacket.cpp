/*
 * Turns packets into WebSocket messages and back. Messages writes one text message, with a
 * placeholder in its JSON for each attachment, and lets the attachments follow in that order.
 * SocketReader goes the other way and keeps state between calls: a text message starts packet_ and
 * sets missing_, each binary message lowers missing_, and the packet comes out when nothing is
 * missing. One reader therefore belongs to one connection, and must get its messages in order.
 */
#include "network/formats/SocketPacket.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

namespace {

using Type = SocketPacket::Type;
using Attachment = SocketPacket::Attachment;

struct Sign {
    Type type;
    std::string_view plain, withAttachments;
};
// No sign is the beginning of another, so at most one row fits a text. Where a type has two signs
// they are equally long, and Read relies on that when it cuts the sign off.
constexpr Sign signs[] = {{Type::Open, "0"},         {Type::Close, "1"},
                          {Type::Ping, "2"},         {Type::Pong, "3"},
                          {Type::Connect, "40"},     {Type::Disconnect, "41"},
                          {Type::Event, "42", "45"}, {Type::Acknowledgement, "43", "46"},
                          {Type::Refusal, "44"}};

constexpr int deepestValue = 50;

bool HasArguments(Type type) { return type == Type::Event || type == Type::Acknowledgement; }

// Takes the number that the text begins with.
std::optional<int> TakeNumber(std::string_view& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Without digits, or with a negative or too large number, the text stays as it was.
    if (error != std::errc() || number < 0) return std::nullopt;
    text.remove_prefix(std::size_t(end - text.data()));
    return number;
}

// Deeply nested values would need more stack than there is, once they are written again.
nlohmann::json Parse(std::string_view text) {
    return nlohmann::json::parse(text, [](int depth, nlohmann::json::parse_event_t, nlohmann::json&) {
        // This runs while the text is being parsed, so the first value at depth 51 stops it before
        // the rest is built.
        if (depth > deepestValue) throw std::runtime_error("the packet is nested too deeply");
        return true;
    });
}

}  // namespace

std::string SocketPacket::Text(std::size_t index) const {
    const auto* text = index < arguments.size() ? std::get_if<std::string>(&arguments[index]) : nullptr;
    return text ? *text : "";
}

bool SocketPacket::IsSet(std::size_t index) const {
    const auto* value = index < arguments.size() ? std::get_if<bool>(&arguments[index]) : nullptr;
    return value && *value;
}

std::string SocketPacket::FirstAttachment() const {
    for (const Argument& argument : arguments)
        if (const auto* attachment = std::get_if<Attachment>(&argument)) return attachment->bytes;
    return "";
}

std::vector<WebSocket::Message> SocketPacket::Messages() const {
    std::vector<WebSocket::Message> messages(1);
    nlohmann::json list = nlohmann::json::array();
    for (const Argument& argument : arguments) {
        if (const auto* text = std::get_if<std::string>(&argument)) {
            list.push_back(*text);
        } else if (const auto* isSet = std::get_if<bool>(&argument)) {
            list.push_back(*isSet);
        } else {
            // The first message is the text itself, so the first attachment gets num 0.
            list.push_back({{"_placeholder", true}, {"num", messages.size() - 1}});
            messages.push_back({std::get<Attachment>(argument).bytes, false});
        }
    }
    const std::size_t attachments = messages.size() - 1;
    for (const Sign& sign : signs)
        if (sign.type == type) messages[0].bytes = attachments ? sign.withAttachments : sign.plain;
    // Event 7 with the text "a" and one attachment begins with 451-7, and goes on with
    // ["a",{"_placeholder":true,"num":0}].
    if (attachments) messages[0].bytes += std::to_string(attachments) + "-";
    if (number) messages[0].bytes += std::to_string(*number);
    // Bytes that aren't UTF-8 are replaced; by default dump would throw.
    messages[0].bytes +=
        HasArguments(type) ? list.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) : Text(0);
    return messages;
}

std::optional<SocketPacket> SocketReader::Read(WebSocket::Message message) {
    // Text may come only when nothing is missing, and binary only when something is.
    if (message.isText != (missing_ == 0)) throw std::runtime_error("an attachment is out of its place");
    if (message.isText) {
        std::string_view text = message.bytes;
        const Sign* sign = nullptr;
        bool hasAttachments = false;
        for (const Sign& known : signs) {
            const bool isWithAttachments =
                !known.withAttachments.empty() && text.starts_with(known.withAttachments);
            if (!isWithAttachments && !text.starts_with(known.plain)) continue;
            sign = &known;
            hasAttachments = isWithAttachments;
        }
        if (!sign) throw std::runtime_error("the packet has no known type");
        text.remove_prefix(sign->plain.size());
        packet_ = {.type = sign->type};
        if (hasAttachments) {
            missing_ = std::size_t(TakeNumber(text).value_or(0));
            if (!text.starts_with('-')) throw std::runtime_error("the packet doesn't count its attachments");
            text.remove_prefix(1);
        }
        if (HasArguments(sign->type))
            ReadArguments(text);
        else
            packet_.arguments = {std::string(text)};
    } else {
        const auto place = places_.find(come_++);
        // An attachment that no placeholder names is dropped, but still counts as one that has
        // come.
        if (place != places_.end()) packet_.arguments[place->second] = Attachment{std::move(message.bytes)};
        --missing_;
    }
    if (missing_) return std::nullopt;
    return std::exchange(packet_, {});
}

void SocketReader::ReadArguments(std::string_view text) {
    packet_.number = TakeNumber(text);
    places_.clear();
    come_ = 0;
    const nlohmann::json list = Parse(text);
    if (!list.is_array()) throw std::runtime_error("the packet has no list of arguments");
    for (const nlohmann::json& value : list) {
        if (value.is_object() && value.contains("_placeholder")) {
            // Attachments are matched by their num, so the placeholders may stand in another order
            // than the attachments come in.
            places_[value.value("num", std::size_t(0))] = packet_.arguments.size();
            packet_.arguments.emplace_back(Attachment{});
        } else if (value.is_boolean()) {
            packet_.arguments.emplace_back(value.get<bool>());
        } else {
            // The number 3 becomes the text 3, just as the string "3" does; afterwards they can't
            // be told apart.
            packet_.arguments.emplace_back(value.is_string() ? value.get<std::string>() : value.dump());
        }
    }
}
