#pragma once

#include <string_view>

#include "storage/resources/ItemData.h"
#include "util/UISceneObjectWrapper.h"

class Image;
class Label;

// One item in a row of them: its picture, its name, how much of it. Each of the three may be left out.
class UIItemData : public UISceneObjectWrapper {
public:
    enum ValueTextFormat { Plain, Added, Times };  // "250", "+ 250", "x 250".

    UIItemData(SceneObject* go, std::string_view imgKey, std::string_view nameTxtKey = {},
               std::string_view valueTxtKey = {});

    // With redIfLack the amount turns red when the player has less.
    void SetData(const ItemData& itemData, ValueTextFormat format, bool setPic, bool redIfLack);
    SceneObject* GetImage() const;
    Label* GetValueText() const { return txtValue_.Get(); }

private:
    Ref<Image> imgIcon_;
    Ref<Label> txtName_, txtValue_;
    Colour defaultTextColor_;
};
