/*
 * Finds the uppermost window that isn't leaving, from the highest layer down and in each from the
 * last entry back.
 */
#include "ui/UIManager.h"

#include <ranges>

UIManager::TopWindow UIManager::GetTopWindow(int banLayerMask) const {
    for (int layer = int(UIWindowLayer::Max); layer >= 0; --layer) {
        // Bit n bans layer n: a mask of 4 skips layer 2.
        if (banLayerMask & 1 << layer) continue;
        for (const auto& window : std::views::reverse(_layerList_[layer]))
            if (window && !window->leaving_) return {window.Get(), UIWindowLayer(layer)};
    }
    return {};
}
