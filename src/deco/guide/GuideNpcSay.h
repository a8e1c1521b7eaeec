#pragma once

#include <string>

#include "config/localization/LocalizeRichText.h"

// The companion with a small box: what she says to a lesson. At the beach the neighbour does.
class GuideNpcSay : public Component {
public:
    Ref<LocalizeRichText> m_DialogText;
    FIELDS(GuideNpcSay, m_DialogText)

    void NpcSay(const std::string& textKey, Vec2 place, bool showNext, int npcType);
    void Shown() override { Fit(); }
    void LateFrame() override { Fit(); }

private:
    void Fit();
};
