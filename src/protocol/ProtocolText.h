#pragma once

#include <fmt/format.h>
#include <google/protobuf/generated_enum_reflection.h>
#include <google/protobuf/message.h>

#include <concepts>
#include <string>

// How logs and analytics spell a value that travels to the servers: "ProfileNotExistsError", "Google". A
// number without a name stays a number.
std::string ValueText(const google::protobuf::EnumDescriptor& type, int value);

template <class E>
std::string ValueText(E value) {
    return ValueText(*google::protobuf::GetEnumDescriptor<E>(), value);
}

// A message may carry a token or a receipt, so a log never shows what is in it.
template <std::derived_from<google::protobuf::Message> M>
struct fmt::formatter<M> : formatter<string_view> {
    auto format(const M&, format_context& context) const {
        return formatter<string_view>::format(
            "pb::JsonFormatter.ToDiagnosticString not supported on Native Platform", context);
    }
};
