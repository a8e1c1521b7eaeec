#pragma once

#include "engine/ui/Touch.h"

class ScrollView;

// Lets a horizontal scroll view stop at pages only. A drag that isn't long enough goes back.
class UIPageable : public PointerListener {
public:
    Signal<int> DelegatePageChanged;
    Signal<> OnBeginDragDelegate, OnEndDragDelegate;

    void Init(ScrollView& scrollRect, int cellCount, int initIndex);
    // Goes there within some frames, or at once.
    void GotoPage(int index, bool atOnce = false);
    bool Moving() const { return moving_; }

    void Frame() override;
    bool Listens() const override { return false; }
    bool WantsDrag() const override { return pages_ > 1; }
    void DragBegan(const PointerEvent& event) override;
    void DragEnded(const PointerEvent& event) override;

private:
    float PlaceOf(int page) const { return pages_ > 1 ? float(page) / float(pages_ - 1) : 0; }

    Ref<ScrollView> scrollRect_;
    int pages_ = 0, current_ = 0;
    int told_ = 0;  // The page that listeners know of.
    float dragStart_ = 0, speed_ = 0;
    bool moving_ = false;
};
