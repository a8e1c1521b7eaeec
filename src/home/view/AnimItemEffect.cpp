/*
 * Applies the recorded settings of an effect to a loaded copy of it: first place, turn, scale and
 * visibility of the listed nodes, then the settings of their emitters. Nodes are found by path,
 * and a path that leads nowhere is skipped.
 */
#include "engine/draw/Emitter.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "home/formats/ParticleSystemVariantUtils.h"

// The node at "Sparkle/Stars", seen from the effect's root, whatever that is called by now.
static SceneObject* NodeAt(SceneObject& root, const std::string& path) {
    // The first name stands for the root and is cut off: "Sparkle/Stars" looks for "Stars", and
    // "Sparkle" alone gives the root itself.
    const std::size_t below = path.find('/');
    return below == path.npos ? &root : root.Find(path.substr(below + 1));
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
    // The state to put back was read after the loop above, so it includes what a variant has set
    // for the root.
    root.SetActive(false);
    for (const ParticleSystemVariant& variant : particleSystemVariants) {
        const SceneObject* node = NodeAt(root, variant.path);
        if (Emitter* particles = node ? node->Get<Emitter>() : nullptr)
            ParticleSystemVariantUtils::Deserialize(*particles, variant.json);
    }
    root.SetActive(isActive);
}
