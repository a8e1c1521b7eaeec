#pragma once

// How developers mark their messages; the order is fixed by stored settings.
enum class ColorOfLog {
    aqua,
    black,
    blue,
    brown,
    darkblue,
    green,
    grey,
    lightblue,
    lime,
    magenta,
    maroon,
    navy,
    olive,
    orange,
    purple,
    red,
    silver,
    teal,
    white,
    yellow
};
