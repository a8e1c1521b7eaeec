/*
 * Makes the root object of a room, loads the background below it, and destroys the root together
 * with the RoomGraphic. The root is named after the room, while the background is chosen by the
 * resource, so one room can have several looks.
 */
#include "home/view/RoomGraphic.h"

#include "assets/ResourcesManager.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "util/PathManager.h"

static constexpr float depthOfBackground = 10;  // Behind all furniture of the same order.

// For resource 101 the path ends in "/room2d_Room101".
static std::string Background(int resId) {
    return PathManager::RoomTemplate(resId) + "/room2d_Room" + std::to_string(resId);
}

bool RoomGraphic::IsHere(int resId) { return Templates::Exists(Background(resId)); }

RoomGraphic::RoomGraphic(int roomId, int resId)
    : root_(&SceneObject::Make("Room_" + std::to_string(roomId))) {
    // Without its background a room still shows its furniture.
    SceneObject* background = ResourcesManager::Instance().LoadTemplate(Background(resId), root_.Get());
    // The depth is added to the template's own: a z of 2 becomes 12.
    if (background) background->SetLocalPosition(background->LocalPosition() + Vec3{0, 0, depthOfBackground});
}

RoomGraphic::~RoomGraphic() {
    if (root_) root_->Destroy();
}
