#pragma once

#include "engine/data/Fields.h"

enum class HapticTypes { Selection, Success, Warning, Failure, Light, Medium, Heavy, None };
NAMES(HapticTypes, Selection, Success, Warning, Failure, Light, Medium, Heavy, None)

// Lets the player feel something in his hand. A desktop can't; with LocalServices the windows tremble as a
// phone would. Before Init nothing is felt.
class HapticsManager {
public:
    static void Init();
    static void Release();
    static bool IsHapticsSupported();   // As Init has found out.
    inline static bool Active = false;  // A switch for whoever wants quiet in between.

    static void Vibrate(int milliseconds);
    static void Haptics(HapticTypes type);
};
