/*
 * Puts a piece of furniture on the stage. The constructor loads its template below the node's
 * object, then adds effects and the Animator; the other methods show, hide, touch and animate that
 * one object or change its pictures. When the template is missing, transform_ stays null and they
 * do nothing or give an empty answer, but Play still calls back.
 */
#include "home/view/RoomItemGraphic.h"

#include <fmt/format.h>

#include <algorithm>

#include "assets/ResourcesManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"
#include "home/formats/HomeViewConfig.h"
#include "home/rooms/Room.h"
#include "util/CameraManager.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

// Items get their view through this function, so whoever makes one needn't know RoomItemGraphic.
std::function<std::unique_ptr<RoomItemView>(RoomItem&)> RoomItemView::Make = [](RoomItem& item) {
    return std::make_unique<RoomItemGraphic>(item);
};

RoomItemGraphic::RoomItemGraphic(RoomItem& item) {
    const int room = item.Node().GetRoom().ResId();
    transform_ = ResourcesManager::Instance().LoadTemplate(PathManager::RoomTemplate(room) + "/" + item.Id(),
                                                           item.Node().transform());
    if (!transform_) return;
    AddEffects(item);
    AddController(item);
}

void RoomItemGraphic::AddEffects(const RoomItem& item) {
    SceneObject* part = transform_->Find("01");
    // The effects hang below part "01", so a template without that part gets none.
    if (!part) return;
    for (const AnimItemEffect& effect : item.ViewConfig().animItemCfg.effects) {
        const std::string path = std::string(PathManager::ROOM_EFFECT_PATH) + "/" + effect.prefabName;
        SceneObject* added = ResourcesManager::Instance().LoadTemplate(path, part);
        if (!added) continue;
        // Cover leaves out the first name of each path, so the new name doesn't disturb its
        // search.
        added->name = effect.objectName;
        effect.Cover(*added);
    }
}

void RoomItemGraphic::AddController(const RoomItem& item) {
    const std::string& controller = item.ViewConfig().animItemCfg.controller;
    if (!controller.empty()) {
        const auto states = ResourcesManager::Instance().LoadResource<SceneObject>(
            std::string(PathManager::ROOM_ANIM_PATH) + "/" + controller);
        // The loaded resource only provides the states; the Animator that plays them sits on the
        // furniture itself and is added if the template has none.
        if (const Animator* from = states ? states->Get<Animator>() : nullptr) {
            auto& animator = transform_->GetOrAdd<Animator>();
            animator.states = from->states;
        }
    }
    // Asked for last, so that it finds an Animator added above as well as one that came with the
    // template. With neither it stays null, and Play has only its limit.
    animator_ = transform_->Get<Animator>();
}

void RoomItemGraphic::Show() {
    if (transform_) transform_->SetActive(true);
}

void RoomItemGraphic::Clear() {
    if (transform_) transform_->SetActive(false);
}

bool RoomItemGraphic::TouchTest(Vec2 screenPos) const {
    const Camera* camera = CameraManager::MainCamera();
    if (!transform_ || !transform_->IsActive() || !camera) return false;
    const Vec3 point = camera->ToWorld(screenPos);
    // The point is taken back into the space of each picture, so the test also holds for pictures
    // that are moved, turned or scaled.
    return std::ranges::any_of(transform_->GetAll<SpriteRenderer>(), [&](const SpriteRenderer* picture) {
        return !picture->outline.empty() && picture->IsRunning() &&
               picture->Covers(picture->Owner().ToWorld().ApplyInverse(point).XY());
    });
}

// ---- How it moves ----

void RoomItemGraphic::Play(std::string_view state, float limit, Callback<> callback) {
    // The limit shortens the wait for the callback, not the animation. With an animation of 2
    // seconds, a limit of 0.5 calls back after 0.5 seconds and a limit of 0 after 2. When the
    // state is missing, the limit alone is the wait.
    const bool moves = animator_ && animator_->Has(state) && animator_->Play(state);
    const float length = moves ? animator_->Length() : limit;
    const float wait = limit > 0 ? std::min(limit, length) : length;
    if (!callback) return;
    // Here the callback runs before Play returns, so callers must be ready for that.
    if (wait <= 0) return callback();
    TimeScheduler::Schedule(wait, std::move(callback));
}

// ---- Its parts ----

void RoomItemGraphic::ShowSubPart(const std::string& path, bool show) {
    if (!transform_) return;
    if (SceneObject* part = transform_->Find(path)) return part->SetActive(show);
    DebugUtil::LogError("Can't find part {0} in {1}", path, transform_->name);
}

void RoomItemGraphic::OnlyShowPart(const std::string& path) {
    SceneObject* part = transform_ ? transform_->Find(path) : nullptr;
    // An unknown path leaves the parts as they were, and unlike in ShowSubPart there is no error
    // line.
    if (!part) return;
    // Only the siblings of the part are switched; its parents keep their state.
    for (const auto& other : part->Parent()->Children()) other->SetActive(other.get() == part);
}

std::vector<SpriteName> RoomItemGraphic::GetSprites() const {
    std::vector<SpriteName> sprites;
    // Asks for "01/01", "02/02" and so on, once for each child; a part without such a picture adds
    // nothing to the list.
    for (std::size_t i = 1; transform_ && i <= transform_->ChildCount(); ++i)
        if (const auto* picture = transform_->GetAt<SpriteRenderer>(fmt::format("0{0}/0{0}", i)))
            sprites.push_back(picture->sprite);
    return sprites;
}

void RoomItemGraphic::SetLastRender(const std::vector<SpriteName>& sprites) {
    // Sprites and children are paired by position, and the shorter row ends the loop: of 3 sprites
    // for 2 children the third is unused.
    for (std::size_t i = 0; transform_ && i < std::min(sprites.size(), transform_->ChildCount()); ++i)
        if (auto* last = transform_->Child(i).GetAt<SpriteRenderer>("last")) last->sprite = sprites[i];
}
