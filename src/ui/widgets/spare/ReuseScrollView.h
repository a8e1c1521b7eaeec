#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class ReuseScrollView;
class ScrollView;

// On the root of an entry's look: hears which entry it shows now. Derived classes fill it.
class ReuseItemBase : public Component {
public:
    virtual void Reload(ReuseScrollView& list, int index) { index_ = index; }
    int Index() const { return index_; }

private:
    int index_ = -1;
};

enum class ScrollType { Vertical, Horizontal };
NAMES(ScrollType, Vertical, Horizontal)
enum class VerticalType { TopToBottom, BottomToTop };
NAMES(VerticalType, TopToBottom, BottomToTop)
enum class HorizontalType { LeftToRight, RigthToLeft };
NAMES(HorizontalType, LeftToRight, RigthToLeft)

// A list of equal entries that is set up in a template alone: a few objects take turns in showing them.
class ReuseScrollView : public Component {
public:
    Ref<SceneObject> itemTemplate;
    ScrollType type = ScrollType::Vertical;
    VerticalType verticalType = VerticalType::TopToBottom;
    HorizontalType horizontalType = HorizontalType::LeftToRight;
    float itemSize = 68;        // Of an entry, along the way that it scrolls.
    int itemGenerate = 10;      // The most objects there are.
    int totalNumberItem = 100;  // Entries.
    FIELDS(ReuseScrollView, itemTemplate, type, verticalType, horizontalType, itemSize, itemGenerate,
           totalNumberItem)

    void Setup(int numberItem, SceneObject& itemTemplate);
    void Setup();

    void Created() override;

private:
    void OnScrollChange();
    void Reload(SceneObject& item, int index);
    int GetCurrentIndex() const;

    Ref<ScrollView> scrollRect_;
    std::vector<Ref<SceneObject>> loopItemList_;
};
