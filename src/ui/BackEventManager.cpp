/*
 * Passes a press of the back key from handler to handler until one returns true. Init hooks Back
 * to the device and Release unhooks it; Subscribe keeps the list sorted by priority, so that Back
 * can simply walk it from the front. HandleBackAction offers to leave the game.
 */
#include "ui/BackEventManager.h"

#include <algorithm>

#include "config/localization/LocalizationManager.h"
#include "engine/system/Program.h"
#include "ui/UIInterface.h"
#include "util/DebugUtil.h"
#include "util/Device.h"

void BackEventManager::Init() {
    Device::Instance().AddBackButtonCallback(Bound(this, &BackEventManager::Back));
}
void BackEventManager::Release() {
    Device::Instance().RemoveBackButtonCallback(Bound(this, &BackEventManager::Back));
}

void BackEventManager::Subscribe(std::function<bool()> handler, int priority, const std::string& name) {
    auto& items = Instance().actionHandlers_;
    // The place behind all handlers of the same or a lower priority: equals keep the order in
    // which they came, and a double can only stand before it.
    const auto place = std::ranges::upper_bound(items, priority, {}, &ActionItem::priority);
    const bool isKnown = std::any_of(items.begin(), place, [&](const ActionItem& item) {
        return item.name == name && item.priority == priority;
    });
    // An empty handler is dropped, as calling it in Back would throw.
    if (handler && !isKnown) items.insert(place, {name, priority, std::move(handler)});
}

void BackEventManager::UnSubscribe(const std::string& name) {
    // Removes the name at every priority.
    std::erase_if(Instance().actionHandlers_, [&](const ActionItem& item) { return item.name == name; });
}

void BackEventManager::Back() {
    // Walks over a copy, since a handler may subscribe or unsubscribe others while it runs; one
    // removed that way is still asked during the same press.
    for (const ActionItem& item : std::vector(actionHandlers_)) {
        const bool wasMeant = item.action();
        DebugUtil::Log("BackEvent:{0}:{1},priority:{2}", item.name, wasMeant, item.priority);
        if (wasMeant) return;
    }
}

bool BackEventManager::HandleBackAction() {
    // False tells the caller that the press wasn't used.
    if (ForbidenExit) return false;
    const auto& texts = LocalizationManager::Instance();
    UIInterface::PopupInfo info;
    info.title = texts.GetLocalizedString("&key.UI_POPUP_EXIT_Title");
    info.content = info.title + "\n" + texts.GetLocalizedString("&key.UI_POPUP_EXIT_Content");
    info.txtOk = texts.GetLocalizedString("&key.UI_button_ok");
    info.onButtonOk = [] { Program::Quit(); };  // Progress is saved on the way out.
    UIInterface::Instance().ShowMsgBox(info);
    return true;
}
