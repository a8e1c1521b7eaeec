#pragma once

#include <string_view>

class SceneObject;

// Marks that templates give their nodes.
namespace Tags {

inline constexpr std::string_view DoScale = "DoScale";  // Pulses when pressed.

bool Has(const SceneObject& object, std::string_view tag);

}  // namespace Tags
