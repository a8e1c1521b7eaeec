#include <utility>

#include "engine/draw/Emitter.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "home/formats/ParticleSystemVariantUtils.h"

// The node at "Sparkle/Stars", seen from the effect's root, whatever that is called by now.
static const SceneObject* NodeAt(const SceneObject& root, const std::string& path) {
    const std::size_t below = path.find('/');
    return below == path.npos ? &root : root.Find(path.substr(below + 1));
}
static SceneObject* NodeAt(SceneObject& root, const std::string& path) {
    return const_cast<SceneObject*>(NodeAt(std::as_const(root), path));
}

void AnimItemEffect::Cover(SceneObject& root) const {
    for (const TransformVariant& variant : transformVariants) {
        SceneObject* node = NodeAt(root, variant.path);
        if (!node) continue;
        node->SetLocalPosition({variant.pos.x, variant.pos.y, variant.pos.z});
        node->SetTurn(variant.rot.z);
        node->SetScale({variant.scale.x, variant.scale.y, variant.scale.z});
        node->SetActive(variant.active);
    }
    // The emitters' settings come before the first particle.
    const bool isActive = root.IsActiveSelf();
    root.SetActive(false);
    for (const ParticleSystemVariant& variant : particleSystemVariants) {
        const SceneObject* node = NodeAt(root, variant.path);
        if (Emitter* particles = node ? node->Get<Emitter>() : nullptr)
            ParticleSystemVariantUtils::Deserialize(*particles, variant.json);
    }
    root.SetActive(isActive);
}

void AnimItemEffect::Variants(const SceneObject& original, const SceneObject& edited) {
    transformVariants.clear();
    particleSystemVariants.clear();
    const auto note = [&](const SceneObject& node, const std::string& path) {
        const Vec3 at = node.LocalPosition(), scale = node.Scale();
        transformVariants.push_back({.path = path,
                                     .active = node.IsActiveSelf(),
                                     .pos = {at.x, at.y, at.z},
                                     .rot = {0, 0, node.Turn()},
                                     .scale = {scale.x, scale.y, scale.z}});
        const SceneObject* before = NodeAt(original, path);
        const Emitter* from = before ? before->Get<Emitter>() : nullptr;
        const Emitter* to = node.Get<Emitter>();
        if (from && to)
            particleSystemVariants.push_back({path, ParticleSystemVariantUtils::Serialize(*from, *to)});
    };
    note(edited, objectName);
    for (const auto& child : edited.Children()) {
        const std::string path = objectName + "/" + child->name;
        note(*child, path);
        for (const auto& grandchild : child->Children()) note(*grandchild, path + "/" + grandchild->name);
    }
}
