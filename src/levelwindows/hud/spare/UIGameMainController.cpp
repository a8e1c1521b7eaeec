/*
 * Asks for a refresh of the current level by dispatching an event without data.
 */
#include "levelwindows/hud/UIGameMainController.h"

#include "core/events/EventDispatcher.h"
#include "tilegame/board/M3GameEvents.h"

void UIGameMainController::ShuffleDirectly() {
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_REFRESH_CURR_LEVEL);
}
