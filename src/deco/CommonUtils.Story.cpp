#include "util/CommonUtils.h"
#include "assets/ResourcesManager.h"
#include "deco/story/StoryDataConfigManager.h"
#include "engine/draw/Figure.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "engine/system/Pending.h"

Figure* CommonUtils::LoadSpineData(const std::string& spine_name, const std::string& action,
                                   SceneObject& root, bool flip, Component& cm) {
    const std::string path = "Prefabs/StorySpine/" + spine_name;
    if (!Templates::Exists(path)) return Pending("CommonUtils::LoadSpineData", nullptr);
    SceneObject* object = ResourcesManager::Instance().LoadTemplate(path, &root);
    Figure* figure = object ? object->Get<Figure>() : nullptr;
    if (!figure) return nullptr;

    object->name = spine_name;
    if (flip) object->SetScale({-object->Scale().x, object->Scale().y, object->Scale().z});
    if (root.IsActive())
        cm.Start(DelayWorkFrame(1, Bound(figure, [figure, action] { figure->Play(1, action, true); })));
    else
        figure->startAnimation = action;
    return figure;
}

Figure* CommonUtils::CreateSpineNpcAt(SceneObject& root, int npc_id, const std::string& action, bool flip,
                                      Component& delay_host) {
    const auto* npc = StoryDataConfigManager::Instance().GetNpcData(npc_id);
    return npc ? LoadSpineData(npc->spine_name, action, root, flip, delay_host) : nullptr;
}

void CommonUtils::ResetSpineAnim(SceneObject* object, float time) {
    Figure* figure = object ? object->Get<Figure>() : nullptr;
    if (!figure) return;
    figure->ClearTracks();
    figure->Play(0, figure->startAnimation, false).time = time;
}
