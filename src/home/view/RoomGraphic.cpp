#include "home/view/RoomGraphic.h"

#include "assets/ResourcesManager.h"
#include "engine/objects/SceneObject.h"
#include "util/PathManager.h"

static constexpr float depthOfBackground = 10;  // Behind all furniture of the same order.

RoomGraphic::RoomGraphic(int roomId, int resId)
    : root_(&SceneObject::Make("Room_" + std::to_string(roomId))) {
    const std::string path = PathManager::RoomTemplate(resId) + "/room2d_Room" + std::to_string(resId);
    // Without its background a room still shows its furniture.
    SceneObject* background = ResourcesManager::Instance().LoadTemplate(path, root_.Get());
    if (background) background->SetLocalPosition(background->LocalPosition() + Vec3{0, 0, depthOfBackground});
}

RoomGraphic::~RoomGraphic() {
    if (root_) root_->Destroy();
}
