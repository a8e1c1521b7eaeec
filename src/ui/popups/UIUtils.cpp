/*
 * Decides what an Image shows, given a name, a sprite or a reward. The setters end in one helper,
 * which stores name and sprite together and switches the image off when it has neither.
 * ShowPicture chooses the source for a reward, and ShowLook works on child objects instead of
 * images.
 */
#include "ui/popups/UIUtils.h"

#include <algorithm>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"
#include "home/formats/HomeTable.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/resources/UserData.h"

namespace {

Image* ImageOf(SceneObject* go) { return go ? go->Get<Image>() : nullptr; }

// Without a picture it would be a plain rectangle.
void Show(Image& img, const SpriteName& name, const Sprite* sprite) {
    // Both are written each time, so nothing remains of the earlier picture: a name comes with a
    // null sprite, a sprite with an empty name.
    img.sprite = name;
    img.SetSprite(sprite);
    img.SetEnabled(sprite || !name.IsEmpty());
}

}  // namespace

void UIUtils::SetImage(Image* img, const std::string& name) {
    // An unknown name changes nothing, not even whether the image is enabled. An empty one must
    // get through, since it switches the image off.
    if (img && (name.empty() || Atlases::Find(name))) Show(*img, name, nullptr);
}

void UIUtils::SetImage(SceneObject* go, const std::string& name) { SetImage(ImageOf(go), name); }

void UIUtils::SetImage(Image* img, const Sprite* sprite) {
    if (img) Show(*img, {}, sprite);
}

void UIUtils::SetImage(SceneObject* go, const Sprite* icon) { SetImage(ImageOf(go), icon); }

void UIUtils::SetAtlasImage(Image* img, const std::string& atlasName, const std::string& name) {
    // If either part is missing the whole name becomes empty, so the picture goes away instead of
    // a half name such as "UICommonAtlas/" being looked up.
    SetImage(img, atlasName.empty() || name.empty() ? "" : atlasName + "/" + name);
}

void UIUtils::ShowPicture(Image* img, const ResData& present) {
    if (!img) return;
    // The reward's own sprite comes first, then its own name, and only then the usual picture of
    // its kind.
    if (present.sprite) return SetImage(img, present.sprite);
    if (!present.sprite_name.empty()) return SetAtlasImage(img, "UICommonAtlas", present.sprite_name);
    switch (present.kind) {
        case ResData::Kind::Resource:
            return SetImage(img, UserData::GetResourceIcon(present.id));
        case ResData::Kind::Tiles:
            return SetImage(img, InventorySubSystem::Instance().GetTileIcon(present.id));
        case ResData::Kind::Effect: {
            const auto* effect = HomeDataConfigManager::Instance().GetTileEffectData(present.id);
            // An effect that isn't in the table gives an empty name, and so no picture.
            return SetAtlasImage(img, "UICommonAtlas", effect ? effect->icon : "");
        }
        case ResData::Kind::Place:
            return Show(*img, RoomManager::Instance().GetNodeIcon4Chest(present.room, present.id), nullptr);
        case ResData::Kind::Furniture:
            return Show(*img, RoomManager::Instance().GetItemIcon4Chest(present.room, present.sid), nullptr);
    }
}

void UIUtils::ShowLook(const SceneObject* group, int look) {
    if (!group) return;
    // Children whose names hold other characters than digits are left alone. With look 2, "2" is
    // shown, "1" and "3" are hidden and "Title" stays as it was; a number that no child has hides
    // all the looks.
    for (const auto& child : group->Children())
        if (std::ranges::all_of(child->name, [](char letter) { return letter >= '0' && letter <= '9'; }))
            child->SetActive(child->name == std::to_string(look));
}
