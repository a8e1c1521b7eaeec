#include "engine/objects/SceneObject.h"
#include "engine/system/Pending.h"
#include "home/formats/HomeViewConfig.h"

// The node at "Sparkle/Stars", seen from the effect's root, whatever that is called by now.
static SceneObject* NodeAt(SceneObject& root, const std::string& path) {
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
    if (!particleSystemVariants.empty()) Pending("ParticleSystemVariantUtils::Deserialize");
}
