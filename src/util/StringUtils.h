#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Geometry.h"

// Reads the small texts that tables and settings put values into. Numbers always have a point, whatever the
// player's device is used to.
class StringUtils {
public:
    // The number alone, blanks around it and a sign allowed; throws std::invalid_argument for anything else.
    template <class Number>
    static Number Parse(std::string_view text);
    // The parts between the separators: always one more than there are separators.
    static std::vector<std::string> Split(std::string_view text, char separator);

    static Colour StringToColor(std::string_view text);  // "ff8000"; white, with an error line, for others.
    // Without the blanks around it.
    static std::string_view Trimmed(std::string_view text);
    // A path as a part of a web address: "a b/c" as "a%20b/c".
    static std::string EscapePathForAddress(std::string_view path);

    // ---- Spare: the game does without these ----

    // A text that can't be read is logged, and gives the value named.
    static int StringToInt(std::string_view text);        // 0.
    static unsigned StringToUInt(std::string_view text);  // 0.
    // "1,2,3"; a part that can't be read is 0, and an empty text has no parts.
    static std::vector<int> StringToIntList(std::string_view text);
    static Vec3 StringToVector3(std::string_view text);  // "1,2.5,3"; else 0, 0, 0.
    // "GAME_EVENT" as "GameEvent".
    static std::string UPPER_UNDERLINE_2_UpperCamelCase(std::string_view text);
    // A text of so many blanks.
    static std::string GetDummyString(int length) { return std::string(std::size_t(length), ' '); }

    // How a camera stands: "x,y,z;turns;field of view". False, and a camera that sees everything, for others.
    struct View {
        Vec3 position{1, 1, 1};
        Vec3 turns;
        float fieldOfView = 55;
    };
    static bool ParsePosAndRot(std::string_view text, View& view);
};
