/*
 * Draws the progress of a room by cloning hidden patterns along the bar, spaced by how many nodes
 * each chest needs. Each SetData starts afresh: it destroys the copies that Add kept from the last
 * call, then makes new ones if the bar is shown.
 */
#include "deco/decorating/RoomProgressController.h"

#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/Room.h"
#include "util/CommonUtils.h"

void RoomProgressController::SetData(const Room& room) {
    ReleaseGOs();
    const bool isFinished = room.IsAllMainNodesFinished();
    const auto chests = room.GetCurRoomChests();
    CommonUtils::SetVisible(GetItem("Root/CompleteHint"), isFinished);
    auto* bar = GetItem<Slider>("Root/ExpBar");
    if (!bar) return;
    bar->Owner().SetActive(!isFinished && !chests.empty());
    if (!bar->Owner().IsActiveSelf()) return;
    bar->Set(room.GetMainNodesFinishPercent());

    // Each present lies in the middle of the way to it.
    const int nodes = room.GetMainNodesCount();
    // With a bar 600 wide and 20 nodes a step is 30: chests at 5 and 10 nodes get marks at 150 and
    // 300, presents at 75 and 225.
    const float step = bar->Owner().Rectangle()->Size().x / float(nodes);
    float before = 0;
    for (const auto& chest : chests) {
        const float at = step * float(chest.data->nodeAmount);
        // A chest for the last node needs no mark, as the bar ends there.
        if (chest.data->nodeAmount < nodes) Add("Root/ExpBar/UICutOf", {at, -1});
        if (const SceneObject* present = Add("Root/ExpBar/UIIcon", {(before + at) / 2, 23})) {
            CommonUtils::SetVisible(present->Find("ImageSure"), chest.is_got);
            CommonUtils::SetVisible(present->Find("ImageGift"), !chest.is_got);
        }
        // The middles are right only while chests come in rising order of nodeAmount.
        before = at;
    }
}

SceneObject* RoomProgressController::Add(const char* original, Vec2 place) {
    const SceneObject* hidden = GetItem(original);
    if (!hidden) return nullptr;
    SceneObject& copy = hidden->Clone(hidden->Parent());
    copy.Rectangle()->SetAnchored(place);
    copy.SetActive(true);
    m_Gens_.push_back(&copy);
    return &copy;
}

void RoomProgressController::ReleaseGOs() {
    for (const auto& made : std::exchange(m_Gens_, {}))
        if (made) made->Destroy();
}
