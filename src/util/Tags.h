#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Component.h"

// Words by which a template marks its nodes for somebody who looks for all of them.
class Tags : public Component {
public:
    // Buttons and icons that pulse when their window is pressed.
    static constexpr std::string_view DoScale = "DoScale";

    std::vector<std::string> tags;
    FIELDS(Tags, tags)

    static bool Has(const SceneObject& object, std::string_view tag);
};
