/*
 * Ties a badge to one red dot: it reads the value once, then follows the REDPOINT events that
 * carry its index.
 */
#include "ui/RedPointController.h"

#include "core/events/EventDispatcher.h"
#include "ui/RedPointCenter.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(RedPointController);

}  // namespace

void RedPointController::Created() {
    EventDispatcher::Instance().AddEvent("REDPOINT", Bound(this, &RedPointController::OnValueChange));
    if (!RedPointKey.empty()) SetData(RedPointKey, NumText.Get());
}

void RedPointController::SetData(const std::string& key, Label* text) {
    RedPointKey = key;
    NumText = text;
    // The tree must be built by now, as the key is looked up only here. An unknown key leaves -1,
    // which no node has, so the badge stays hidden.
    const RedPointConfig* node = RedPointCenter::Instance().FindKey(key);
    if (!node) DebugUtil::LogError("红点中心: 试图监听不存在红点Key: {0}, no red point has this key", key);
    Index_ = node ? node->Index : -1;
    Show(node ? node->Value : 0);
}

void RedPointController::OnValueChange(const BaseEvent& event) {
    const auto& change = dynamic_cast<const RedPointEvent&>(event);
    if (change.Index == Index_) Show(change.Value);
}

void RedPointController::Show(int value) {
    Owner().SetActive(value > 0);
    // At 0 the label keeps its old number, which is hidden with the badge.
    if (value > 0 && NumText) NumText->text = std::to_string(value);
}
