/*
 * Records an edited effect in the form that Cover applies. The root, its children and their
 * children each give a transform, and their emitters give settings worked out from the original
 * and the edited one. Earlier records are cleared first, and nodes further down are not recorded.
 */
#include "engine/draw/Emitter.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "home/formats/ParticleSystemVariantUtils.h"

void AnimItemEffect::Variants(const SceneObject& original, const SceneObject& edited) {
    transformVariants.clear();
    particleSystemVariants.clear();
    const auto note = [&](const SceneObject& node, const std::string& below) {
        // With the objectName "Sparkle" the child "Stars" is noted as "Sparkle/Stars", and the
        // root as "Sparkle".
        const std::string path = below.empty() ? objectName : objectName + "/" + below;
        const Vec3 at = node.LocalPosition(), scale = node.Scale();
        // The turn goes into z, the only part of rot that Cover reads.
        transformVariants.push_back({.path = path,
                                     .active = node.IsActiveSelf(),
                                     .pos = {at.x, at.y, at.z},
                                     .rot = {0, 0, node.Turn()},
                                     .scale = {scale.x, scale.y, scale.z}});
        const SceneObject* before = original.Find(below);
        const Emitter* from = before ? before->Get<Emitter>() : nullptr;
        const Emitter* to = node.Get<Emitter>();
        // Serialize needs both emitters, so a node that has one in only one of the two effects is
        // noted by its transform alone.
        if (from && to)
            particleSystemVariants.push_back({path, ParticleSystemVariantUtils::Serialize(*from, *to)});
    };
    note(edited, "");
    for (const auto& child : edited.Children()) {
        note(*child, child->name);
        for (const auto& grandchild : child->Children())
            note(*grandchild, child->name + "/" + grandchild->name);
    }
}
