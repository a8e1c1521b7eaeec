#include "ui/popups/UIUtils.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"

namespace {

Image* ImageOf(SceneObject* go) { return go ? go->Get<Image>() : nullptr; }

// Without a picture it would be a plain rectangle.
void Show(Image& img, const SpriteName& name, const Sprite* sprite) {
    img.sprite = name;
    img.SetSprite(sprite);
    img.SetEnabled(sprite || !name.IsEmpty());
}

}  // namespace

void UIUtils::SetImage(Image* img, const std::string& name) {
    if (img && (name.empty() || Atlases::Find(name))) Show(*img, name, nullptr);
}

void UIUtils::SetImage(SceneObject* go, const std::string& name) { SetImage(ImageOf(go), name); }

void UIUtils::SetImage(Image* img, const Sprite* sprite) {
    if (img) Show(*img, {}, sprite);
}

void UIUtils::SetImage(SceneObject* go, const Sprite* icon) { SetImage(ImageOf(go), icon); }

void UIUtils::SetAtlasImage(Image* img, const std::string& atlasName, const std::string& name) {
    SetImage(img, atlasName.empty() || name.empty() ? "" : atlasName + "/" + name);
}

void UIUtils::ShowLook(const SceneObject* group, int look) {
    if (!group) return;
    for (const auto& child : group->Children())
        if (std::ranges::all_of(child->name, [](char letter) { return letter >= '0' && letter <= '9'; }))
            child->SetActive(child->name == std::to_string(look));
}
