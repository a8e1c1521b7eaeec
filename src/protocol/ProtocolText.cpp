/*
 * Makes readable names of enum values from their protobuf descriptors: PROFILE_NOT_EXISTS_ERROR
 * becomes ProfileNotExistsError.
 */
#include "protocol/ProtocolText.h"

#include <google/protobuf/descriptor.h>

#include <cctype>

std::string ValueText(const google::protobuf::EnumDescriptor& type, int value) {
    const auto* known = type.FindValueByNumber(value);
    if (!known) return std::to_string(value);

    std::string text;
    bool beginsWord = true;
    for (const char letter : known->name()) {
        if (letter != '_') text += char(beginsWord ? letter : std::tolower(letter));
        beginsWord = letter == '_';
    }
    // PLATFORM_GOOGLE of Platform is just "Google".
    const std::size_t own = type.name().size();
    // The type's name goes only where it ends a word: for Platform, "PlatformGoogle" loses it, but
    // "PlatformsAll" would keep it.
    if (text.starts_with(type.name()) && !std::islower(text[own])) text.erase(0, own);
    return text;
}
