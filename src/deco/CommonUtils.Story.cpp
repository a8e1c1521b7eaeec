/*
 * Brings the story's characters on stage as spine figures: CreateSpineNpcAt turns a character's
 * number into the name of its spine, and LoadSpineData loads that template with the given root and
 * starts the action.
 */
#include "util/CommonUtils.h"
#include "assets/ResourcesManager.h"
#include "deco/story/StoryDataConfigManager.h"
#include "engine/draw/Figure.h"
#include "engine/objects/SceneObject.h"

Figure* CommonUtils::LoadSpineData(const std::string& spine_name, const std::string& action,
                                   SceneObject& root, bool flip) {
    SceneObject* object =
        ResourcesManager::Instance().LoadTemplate("Prefabs/StorySpine/" + spine_name, &root);
    Figure* figure = object ? object->Get<Figure>() : nullptr;
    if (!figure) return nullptr;

    object->name = spine_name;
    // A negative x mirrors the figure and keeps its size: a scale of (2, 1, 1) becomes (-2, 1, 1).
    if (flip) object->SetScale({-object->Scale().x, object->Scale().y, object->Scale().z});
    figure->Play(action);
    return figure;
}

Figure* CommonUtils::CreateSpineNpcAt(SceneObject& root, int npc_id, const std::string& action, bool flip) {
    const auto* npc = StoryDataConfigManager::Instance().GetNpcData(npc_id);
    // An unknown number gives null, as does a template without a figure, so callers must test the
    // result.
    return npc ? LoadSpineData(npc->spine_name, action, root, flip) : nullptr;
}
