/*
 * Translates between an emitter's settings and a JSON document that records only changes. One
 * table holds for each setting its group, its name and a pair of functions that read and write it,
 * and both directions run through this table. Serialize builds the groups from named values or
 * from the difference of two emitters; Deserialize finds each recorded setting in the table and
 * applies it. Bursts and the picture take a separate way, as a JSON text inside the document.
 * Order is kept throughout, because some settings build on others.
 */
#include "home/formats/ParticleSystemVariantUtils.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <vector>

#include "engine/data/Json.h"
#include "engine/draw/Emitter.h"
#include "engine/system/Log.h"

using Tree = nlohmann::ordered_json;

namespace {

constexpr std::string_view nameSpace = "Home.Core.", specialVariant = "Home.Core.PSSpecialVariant";
// Converts gravityModifier to and from an emitter's fall: 1 is a fall of 981, and 0.5 one of
// 490.5.
constexpr float gravity = 981;  // A metre is a hundred units.

// Documents name both ends, while an emitter keeps a middle and a spread to either side. From 1 to
// 3 is a middle of 2 with a spread of 1.
struct Range {
    float from = 0, to = 0;
    FIELDS(Range, from, to)

    float Middle() const { return (from + to) / 2; }
    float Spread() const { return (to - from) / 2; }
};

// Goes through text, so that Json::Read does the conversion for numbers, colours and lists alike.
template <class T>
T As(const Tree& value) {
    return Json::Read<T>(value.dump());
}

// A plain number becomes a range with equal ends and thus no spread. Unknown names are refused, so
// that {"keys": ...} isn't taken for a range from 0 to 0.
Range AsRange(const Tree& value) {
    if (value.is_object()) return Json::Read<Range>(value.dump(), {.unknownIsFault = true});
    const float number = As<float>(value);
    return {number, number};
}

// Over a life, evenly spaced.
template <class T>
std::vector<T> AsKeys(const Tree& value) {
    // A value without keys is one key that holds for the whole life. An empty list is refused.
    if (!value.is_object()) return {As<T>(value)};
    auto keys = As<std::vector<T>>(value.at("keys"));
    if (keys.empty()) throw std::invalid_argument("keys: one is needed");
    return keys;
}

float Largest(const Emitter& ps) { return ps.sizes.empty() ? 0 : *std::ranges::max_element(ps.sizes); }

template <class T>
Tree Written(const T& value) {
    return Tree::parse(Json::Write(value));
}

// The reverse of AsRange: without a spread it writes the plain number, otherwise both ends.
Tree WrittenRange(float middle, float spread) {
    if (spread == 0) return middle;
    return {{"from", middle - spread}, {"to", middle + spread}};
}

std::vector<float> SharesOfLargest(const Emitter& ps) {
    std::vector<float> shares = ps.sizes;
    // The lower bound keeps sizes that are all 0 from being divided by 0. Sizes 12 and 24 give the
    // shares 0.5 and 1.
    for (float& share : shares) share /= std::max(Largest(ps), 0.001f);
    return shares;
}

// What an emitter has of all the settings that a document can name.
struct Setting {
    // Names must differ across all groups, because Find looks by member alone. A get must write a
    // form that its set can read, or documents made here couldn't be applied again.
    std::string_view variant, member;
    Tree (*get)(const Emitter& ps);
    void (*set)(Emitter& ps, const Tree& value);
};
constexpr Setting settings[] = {
    {"PSMainVariant", "duration", [](const Emitter& ps) -> Tree { return ps.duration; },
     [](Emitter& ps, const Tree& value) { ps.duration = As<float>(value); }},
    {"PSMainVariant", "loop", [](const Emitter& ps) -> Tree { return ps.loop; },
     [](Emitter& ps, const Tree& value) { ps.loop = As<bool>(value); }},
    {"PSMainVariant", "startLifetime", [](const Emitter& ps) { return WrittenRange(ps.life, ps.lifeSpread); },
     [](Emitter& ps, const Tree& value) {
         const Range life = AsRange(value);
         ps.life = life.Middle();
         ps.lifeSpread = life.Spread();
     }},
    {"PSMainVariant", "startSpeed", [](const Emitter& ps) { return WrittenRange(ps.speed, ps.speedSpread); },
     [](Emitter& ps, const Tree& value) {
         const Range speed = AsRange(value);
         ps.speed = speed.Middle();
         ps.speedSpread = speed.Spread();
     }},
    // How they grow and shrink stays the same.
    {"PSMainVariant", "startSize", [](const Emitter& ps) -> Tree { return Largest(ps); },
     [](Emitter& ps, const Tree& value) {
         // The largest size is read before the loop changes it. Sizes 10 and 20 set to 40 become
         // 20 and 40; if all were 0 there is no shape to keep, and each becomes the new size.
         const float size = AsRange(value).Middle(), before = Largest(ps);
         for (float& key : ps.sizes) key = before > 0 ? key * size / before : size;
     }},
    {"PSMainVariant", "startColor", [](const Emitter& ps) { return Written(ps.colour); },
     [](Emitter& ps, const Tree& value) { ps.colour = As<Colour>(value); }},
    {"PSMainVariant", "gravityModifier", [](const Emitter& ps) -> Tree { return ps.fall / gravity; },
     [](Emitter& ps, const Tree& value) { ps.fall = AsRange(value).Middle() * gravity; }},
    {"PSMainVariant", "simulationSpace",
     [](const Emitter& ps) -> Tree { return ps.simulationSpace == ParticleSpace::World ? 1 : 0; },
     [](Emitter& ps, const Tree& value) {
         const int space = As<int>(value);
         // Other numbers are refused rather than taken for local space.
         if (space != 0 && space != 1) throw std::invalid_argument("0 or 1 is expected");
         ps.simulationSpace = space == 1 ? ParticleSpace::World : ParticleSpace::Local;
     }},
    {"PSEmissionVariant", "rateOverTime", [](const Emitter& ps) -> Tree { return ps.rate; },
     [](Emitter& ps, const Tree& value) { ps.rate = AsRange(value).Middle(); }},
    {"PSEmissionVariant", "rateOverDistance", [](const Emitter& ps) -> Tree { return ps.rateOverDistance; },
     [](Emitter& ps, const Tree& value) { ps.rateOverDistance = AsRange(value).Middle(); }},
    {"PSShapeVariant", "angle", [](const Emitter& ps) -> Tree { return ps.spread; },
     [](Emitter& ps, const Tree& value) { ps.spread = As<float>(value); }},
    {"PSShapeVariant", "radius", [](const Emitter& ps) -> Tree { return ps.radius; },
     [](Emitter& ps, const Tree& value) { ps.radius = As<float>(value); }},
    {"PSColorOverLifetimeVariant", "color",
     [](const Emitter& ps) -> Tree {
         return {{"keys", Written(ps.colours)}};
     },
     [](Emitter& ps, const Tree& value) { ps.colours = AsKeys<Colour>(value); }},
    // Shares of the size that they have at their largest.
    {"PSSizeOverLifetimeVariant", "size",
     [](const Emitter& ps) -> Tree {
         return {{"keys", SharesOfLargest(ps)}};
     },
     [](Emitter& ps, const Tree& value) {
         // The keys are scaled by the sizes that the emitter still has, which are replaced only
         // afterwards. With a largest size of 24, the keys 0.5 and 1 become 12 and 24. A startSize
         // that stands earlier in the document has already changed that largest size.
         std::vector<float> keys = AsKeys<float>(value);
         for (float& key : keys) key *= Largest(ps);
         ps.sizes = std::move(keys);
     }},
    {"PSRendererVariant", "sortingOrder", [](const Emitter& ps) -> Tree { return ps.order; },
     [](Emitter& ps, const Tree& value) { ps.order = As<int>(value); }},
};

std::string Key(const Setting& setting) { return fmt::format("{}{}", nameSpace, setting.variant); }

const Setting* Find(std::string_view member) {
    const auto found = std::ranges::find(settings, member, &Setting::member);
    return found == std::end(settings) ? nullptr : found;
}

// Adds the setting's name and value to whatever goes wrong. The setters convert a value before
// they touch the emitter, so a failed one leaves it as it was.
void Set(Emitter& ps, const Setting& setting, const Tree& value) {
    try {
        setting.set(ps, value);
    } catch (const std::exception& error) {
        throw std::invalid_argument(
            fmt::format("can not Deserialize {} {}: {}", setting.member, value.dump(), error.what()));
    }
}

// What comes at once, and the picture of each particle, stand in a document inside the document.
struct PSBurst {
    float time = 0;
    int count = 0;
    FIELDS(PSBurst, time, count)
};
struct PSSpecialVariant {
    bool use_bursts = false;
    std::vector<PSBurst> bursts;
    bool use_shareMaterial = false;
    std::string shareMaterial;
    FIELDS(PSSpecialVariant, use_bursts, bursts, use_shareMaterial, shareMaterial)

    void Cover(Emitter& ps) const {
        // An emitter has a single count for its start, so only bursts at time 0 or before are
        // added up; 5 at 0 and 10 at 1 make 5. An empty list with use_bursts set means no burst,
        // while without the flag the template's count stays.
        if (use_bursts) {
            ps.burst = 0;
            for (const PSBurst& burst : bursts)
                if (burst.time <= 0) ps.burst += burst.count;
        }
        if (use_shareMaterial) ps.sprite = shareMaterial;
    }
};

}  // namespace

// The groups of a document, made of settings by their names.
static Tree Grouped(const Tree& changes) {
    // Each value is tried on a scratch emitter, so that one which can't be applied throws here and
    // never gets into a document.
    Emitter tried;
    Tree document = Tree::object();
    for (const auto& [member, value] : changes.items()) {
        const Setting* setting = Find(member);
        if (!setting) throw std::invalid_argument(member + ": no effect has this");
        Set(tried, *setting, value);
        // The group comes into being with its first setting, and later ones of the same group join
        // it.
        document[Key(*setting)][member] = {{"use", true}, {"value", value}};
    }
    return document;
}

std::string ParticleSystemVariantUtils::Serialize(const Tree& changes) { return Grouped(changes).dump(); }

std::string ParticleSystemVariantUtils::Serialize(const Emitter& original, const Emitter& edited) {
    Tree document = Tree::object(), changes = Tree::object();
    if (edited.burst != original.burst) {
        const PSSpecialVariant special{.use_bursts = true, .bursts = {{.count = edited.burst}}};
        // Json::Write gives text, so this group is stored as a string and not as an object;
        // Deserialize expects it so.
        document[specialVariant] = Json::Write(special);
    }
    // Compares the written forms, not the fields. When sizes 10 and 20 become 20 and 40, only
    // startSize is recorded, since the shares are still 0.5 and 1.
    for (const Setting& setting : settings)
        if (const Tree value = setting.get(edited); value != setting.get(original))
            changes[setting.member] = value;
    document.update(Grouped(changes));
    return document.dump();
}

void ParticleSystemVariantUtils::Deserialize(Emitter& ps, const std::string& text) {
    // With exceptions turned off, broken text gives a value that isn't an object, and the next
    // line catches it along with lists and plain numbers.
    const Tree document = Tree::parse(text, nullptr, false);
    if (!document.is_object()) return Log::Error("An effect's settings can't be read: " + text);
    // Wraps each setting by itself, so that a bad one is logged and the rest are still applied.
    const auto guarded = [](const auto& apply) {
        try {
            apply();
        } catch (const std::exception& error) {
            Log::Error(error.what());
        }
    };
    for (const auto& [variant, members] : document.items()) {
        if (variant == specialVariant)
            guarded([&] { Json::Read<PSSpecialVariant>(members.get<std::string>()).Cover(ps); });
        else if (members.is_object())
            for (const auto& [member, recorded] : members.items())
                if (const Setting* setting = Find(member); setting && variant == Key(*setting))
                    guarded([&] { Set(ps, *setting, recorded.at("value")); });
    }
}
