#pragma once

#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "engine/objects/Geometry.h"

struct AnimItemEffect;

namespace packer {

// An effect on a piece of furniture, as the piece's line in content/rooms names it: a template below
// "RoomRes/Prefabs/effect", a pixel of the piece's picture, and what its particles do other than there.
// ParticleSystemVariantUtils knows the words.
//
//     "cherry": {"svg": "...", "effects": [{"name": "petals", "at": [200, 190], "differs": {"radius": 120}}]}
class PieceEffect {
public:
    // Refused are a template that isn't there, and settings that no effect has.
    PieceEffect(const std::filesystem::path& content, const nlohmann::ordered_json& source);

    // As the game reads it. `hold` is the pixel by which the piece stands or hangs; it lies in front of a
    // piece of this order.
    AnimItemEffect Record(Vec2 hold, int order) const;

private:
    std::string name_;
    Vec2 at_;
    std::string differs_;
};

}  // namespace packer
