#pragma once

enum class HapticTypes { Selection, Success, Warning, Failure, Light, Medium, Heavy, None };

// Lets the player feel something in his hand. A desktop can't; with LocalServices the windows tremble as a
// phone would.
class HapticsManager {
public:
    static void Vibrate(int milliseconds);
    static void Haptics(HapticTypes type);
};
