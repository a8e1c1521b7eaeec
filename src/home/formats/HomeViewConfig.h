#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

class SceneObject;

// How a room looks, beside its templates: four files for each room, "Base_tile2" and so on in
// "RoomRes/Configs/Room/Room4001". The packer makes them from the room's source; the game joins them.

struct CfgVector2 {
    float x = 0, y = 0;
    FIELDS(CfgVector2, x, y)
};
struct CfgVector3 {
    float x = 0, y = 0, z = 0;
    FIELDS(CfgVector3, x, y, z)
};

// ---- Base: the nodes, in the order in which they lie over each other, and their pieces ----

struct BaseItemCfg {
    std::string
        id;  // "400101_1#sofa_blue": its node, "_" and a number, "#" and its icon. Names its template.
    FIELDS(BaseItemCfg, id)
};
struct BaseNodeCfg {
    std::int64_t id = 0;
    std::vector<BaseItemCfg> items;
    int renderQueue = 0;  // Of several nodes below a finger the one with the highest is meant.
    FIELDS(BaseNodeCfg, id, items, renderQueue)
};
struct BaseCfg {
    std::vector<BaseNodeCfg> nodes;
    FIELDS(BaseCfg, nodes)
};

// ---- Offset: the middle of each piece, where its bubble stands and the camera looks ----

struct OffsetInfoCfg {
    std::string key;   // Only while this piece of another node is shown; empty: always. The last one counts.
    CfgVector2 value;  // In pixels from the middle of the room; y points up.
    FIELDS(OffsetInfoCfg, key, value)
};
struct OffsetItemCfg {
    std::string id;
    std::vector<OffsetInfoCfg> pos;
    FIELDS(OffsetItemCfg, id, pos)
};
struct OffsetNodeCfg {
    std::int64_t id = 0;
    std::vector<OffsetItemCfg> items;
    FIELDS(OffsetNodeCfg, id, items)
};
struct OffsetCfg {
    std::vector<OffsetNodeCfg> nodes;
    FIELDS(OffsetCfg, nodes)
};

// ---- OldFur: what stands there before the node is bought ----

struct OldFurItemCfg {
    std::string id;
    bool isOld = false;
    FIELDS(OldFurItemCfg, id, isOld)
};
struct OldFurNodeCfg {
    std::int64_t id = 0;
    std::vector<OldFurItemCfg> items;
    FIELDS(OldFurNodeCfg, id, items)
};
struct OldFurCfg {
    std::vector<OldFurNodeCfg> nodes;
    FIELDS(OldFurCfg, nodes)
};

// ---- Anim: how pieces move, and the effects on them ----

// Where a node of an effect lies, other than in the effect's template.
struct TransformVariant {
    std::string path;  // Begins with the effect's name.
    bool active = true;
    CfgVector3 pos, rot;
    CfgVector3 scale{1, 1, 1};
    FIELDS(TransformVariant, path, active, pos, rot, scale)
};
// What its particles do otherwise, as a JSON text of its own.
struct ParticleSystemVariant {
    std::string path, json;
    FIELDS(ParticleSystemVariant, path, json)
};
struct AnimItemEffect {
    std::string prefabName;  // Below "RoomRes/Prefabs/effect".
    std::string objectName;
    std::vector<TransformVariant> transformVariants;
    std::vector<ParticleSystemVariant> particleSystemVariants;
    FIELDS(AnimItemEffect, prefabName, objectName, transformVariants, particleSystemVariants)

    // Gives a new copy of the effect's template its own places and settings.
    void Cover(SceneObject& root) const;
    // Notes all that an edited copy has otherwise than the template, two levels deep.
    void Variants(const SceneObject& original, const SceneObject& edited);
};
struct AnimItemCfg {
    std::string id;
    std::string controller;  // A template below "RoomRes/Animations" whose Animator it takes over.
    std::vector<AnimItemEffect> effects;
    FIELDS(AnimItemCfg, id, controller, effects)
};
struct AnimNodeCfg {
    std::int64_t id = 0;
    std::vector<AnimItemCfg> items;
    FIELDS(AnimNodeCfg, id, items)
};
struct AnimCfg {
    std::vector<AnimNodeCfg> nodes;
    FIELDS(AnimCfg, nodes)
};

// ---- All four together ----

struct RoomItemCfg {
    std::string id;
    OffsetItemCfg offsetItemCfg;
    OldFurItemCfg oldFurItemCfg;
    AnimItemCfg animItemCfg;

    bool IsOld() const { return oldFurItemCfg.isOld; }
};
struct RoomNodeCfg {
    std::int64_t id = 0;
    int renderQueue = 0;
    std::vector<RoomItemCfg> ItemCfgs;
};

// The joined looks of one room. What a part doesn't mention has no place, isn't old and doesn't move; parts
// for pieces that "Base" doesn't know count for nothing.
struct HomeViewConfig {
    std::vector<RoomNodeCfg> roomNodes;

    HomeViewConfig() = default;
    HomeViewConfig(const BaseCfg& base, const OffsetCfg& offset, const OldFurCfg& oldFur,
                   const AnimCfg& anim);
    // The node of this id, or none.
    const RoomNodeCfg* Find(std::int64_t id) const;
};
