/*
 * Clears the level before it starts the display anew, and refreshes each tile's icon when the
 * theme changes.
 */
#include "tilegame/board/M3GameManager.h"

#include "tilegame/board/M3ItemView.h"

void M3GameManager::InitCollectionBanner() {
    CleanLevel();
    Start(AwaitDisplay());
}

void M3GameManager::OnChangeSkinTheme(const BaseEvent&) {
    for (const auto& tile : items_) tile->RefreshIcon();
}
