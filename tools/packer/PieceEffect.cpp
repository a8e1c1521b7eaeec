/*
 * Splits an effect's settings into name, place and particle words, refuses faulty ones when
 * constructed, and later makes the record that depends on the piece: its hold and its order.
 */
#include "PieceEffect.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/data/Json.h"
#include "home/formats/HomeViewConfig.h"
#include "home/formats/ParticleSystemVariantUtils.h"
#include "util/PathManager.h"

using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr float pixel = 0.01f;  // In the units of rooms.

struct Head {
    std::string name;
    Vec2 at;
    FIELDS(Head, name, at)
};

}  // namespace

PieceEffect::PieceEffect(const std::filesystem::path& content, const Tree& source) {
    Tree named = source;
    Tree differs = named.value("differs", Tree::object());
    // The strict reader below knows only the fields of Head, so this key would be refused there as
    // unknown.
    named.erase("differs");
    const Head head = Json::Read<Head>(named.dump(), {.unknownIsFault = true});
    name_ = head.name;
    at_ = head.at;
    if (!std::filesystem::exists(content / "templates" / PathManager::ROOM_EFFECT_PATH / (name_ + ".json")))
        throw std::invalid_argument("effects: there is no \"" + name_ + "\"");
    ParticleSystemVariantUtils::Serialize(differs);
    differs_ = differs.dump();
}

AnimItemEffect PieceEffect::Record(Vec2 hold, int order) const {
    Tree settings = Tree::parse(differs_);
    settings["sortingOrder"] = order;
    const Vec2 place = (at_ - hold) * pixel;
    // Pixels count y downwards and units upwards: a hold of (200, 190) and an effect at (200, 90)
    // give the position (0, 1).
    return {.prefabName = name_,
            .objectName = name_,
            .transformVariants = {{.path = name_, .pos = {place.x, -place.y, 0}, .scale = {pixel, pixel, 1}}},
            .particleSystemVariants = {{name_, ParticleSystemVariantUtils::Serialize(settings)}}};
}

}  // namespace packer
