/*
 * Passes both calls straight on to Global, which shows and hides the waiting; the manager itself
 * keeps no state about it.
 */
#include "ui/popups/spare/WaitingManager.h"

#include <utility>

#include "ui/Global.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(WaitingManager);

}  // namespace

void WaitingManager::OpenWindow(float timeOut, Callback<> timeout_cb) {
    DebugUtil::Log("Popup Waiting timeout {0}", timeOut);
    Global::ShowUIWaiting(timeOut, std::move(timeout_cb));
}

void WaitingManager::CloseWindow() { Global::HideUIWaiting(); }
