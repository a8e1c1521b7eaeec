#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

class Emitter;

// What the particles of one effect do other than its template says, as a document: settings in groups, each
// with its value. A number is 3, one of a range {"from": 1, "to": 2}, or one that changes over a life
// {"keys": [24, 0]}; colours likewise.
//
//     {"Home.Core.PSShapeVariant": {"radius": {"use": true, "value": 110}}}
//
// Documents may say more than an emitter has; that is passed over.
class ParticleSystemVariantUtils {
public:
    // Makes the document of these settings: {"radius": 110}. Throws std::invalid_argument for one that no
    // emitter has, or that can't have this value.
    static std::string Serialize(const nlohmann::ordered_json& settings);
    // Makes the document of all that an edited emitter does otherwise than its template; "{}" for nothing.
    static std::string Serialize(const Emitter& original, const Emitter& edited);
    // Applies a document. What can't be read is an error line, and leaves that setting as it is; with a text
    // that is no document at all, everything stays.
    static void Deserialize(Emitter& ps, const std::string& document);
};
