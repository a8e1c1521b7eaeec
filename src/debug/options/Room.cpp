// The room on screen: how it comes closer, and what its effects do.

#include "home/rooms/Room.h"
#include "assets/ResourcesManager.h"
#include "debug/options/DebugOptions.h"
#include "engine/data/Json.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "home/rooms/RoomManager.h"
#include "home/view/spare/ExperienceLabel.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

namespace {

// Whoever has changed an effect in the inspector reads here what the packed room would say of it, and takes
// the numbers into the room's source.
void LogEffect(const RoomItem& item, AnimItemEffect effect) {
    const SceneObject* place = item.Node().transform();
    const SceneObject* edited = place ? place->FindDeep(effect.objectName) : nullptr;
    const auto original = ResourcesManager::Instance().LoadResource<SceneObject>(
        std::string(PathManager::ROOM_EFFECT_PATH) + "/" + effect.prefabName);
    if (!edited || !original) return;
    effect.Variants(*original, *edited);
    DebugUtil::Log("{0}: {1}", item.Id(), Json::Write(effect));
}

void LogEffects() {
    for (const auto& node : RoomManager::Instance().CurrentInRoom()->AllNodes())
        if (const RoomItem* item = node->CurrentItem())
            for (const AnimItemEffect& effect : item->ViewConfig().animItemCfg.effects)
                LogEffect(*item, effect);
}

constexpr int inRoom = DebugOption::InRoom | DebugOption::Hides;

const DebugOption options[] = {
    {"PlayRoomZoom", "房间拉近", [] { RoomManager::Instance().PlayRoomZoom({}); }, inRoom},
    {"PlayFlyExpAnimation", "经验飞行", [] { PlayFlyExpAnimation(); }, inRoom},
    {"LogRoomEffects", "打印房间特效", LogEffects, DebugOption::InRoom},
};
const DebugOptions room("房间 Room", options);

}  // namespace
