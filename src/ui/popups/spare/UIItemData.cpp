#include "ui/popups/UIItemData.h"

#include "engine/ui/Image.h"

SceneObject* UIItemData::GetImage() const { return imgIcon_ ? &imgIcon_->Owner() : nullptr; }
