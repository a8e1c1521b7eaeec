#pragma once

#include "framework/SubSystem.h"

// Fits the frame rate, the size of the atlases, and how smooth pictures of pictures are, to what the device
// can do.
class QualitySubSystem : public GlobalSystem<QualitySubSystem>, public IStart {
public:
    enum class QualityLevel { VeryLow = 0, Low = 1, Medium = 2, High = 3, MobileHigh = 4, Ultra = 5 };

    void Start() override { AutoApply(); }
    // Applies the level that fits this device.
    void AutoApply();
    void ApplyLevel(QualityLevel level);

    // The level for a processor and a memory of this size; 0 when the device doesn't tell.
    static QualityLevel LevelFor(int megahertz, int megabytes);

    // ---- Spare: the game does without these ----

    // Whether the scene's picture is all black; some graphics drivers give nothing else.
    static bool Check();
};
