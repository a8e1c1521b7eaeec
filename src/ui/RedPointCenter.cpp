/*
 * Builds a tree of red dots from dotted keys and carries each change of a leaf up to its root.
 * Init has to run before Set and Get can find anything. Each changed node is announced by a
 * REDPOINT event with its index.
 */
#include "ui/RedPointCenter.h"

#include <algorithm>
#include <array>

#include "core/events/EventDispatcher.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(RedPointCenter);

// Parents stand before their children. Reports name a red dot by its place here, so new ones come last.
constexpr std::array keys = {
    "daily_task",          "menu",         "menu.dailybonus",     "menu.fbfriends",      "menu.set",
    "menu.set.contact_us", "menu.mailbox", "menu.mailbox.system", "menu.mailbox.friend", "worldmap",
    "worldmapclaim",       "shopspin",     "shopfirstcharge",     "shopdailysale"};

// Children 2 and 3 give 5 in a parent that sums, and 1 in one that doesn't.
int WaitingBelow(const RedPointConfig& parent) {
    int sum = 0;
    for (const RedPointConfig* child : parent.Children) sum += child->Value;
    return parent.IsSumValue ? sum : std::min(sum, 1);
}

}  // namespace

void RedPointCenter::Init() {
    if (!RedPointCfgs_.empty()) return;
    for (const std::string key : keys) {
        // The index is the size before adding, so the first node gets 0. A deque keeps its
        // elements in place when it grows at the end, which the Parent and Children pointers rely
        // on.
        RedPointConfig& node =
            RedPointCfgs_.emplace_back(RedPointConfig{.Key = key, .Index = int(RedPointCfgs_.size())});
        const auto parent =
            std::ranges::find(RedPointCfgs_, key.substr(0, key.rfind('.')), &RedPointConfig::Key);
        // A key without a dot is its own prefix, so the search finds the node itself: it is a
        // root.
        if (&*parent == &node) continue;
        node.Parent = &*parent;
        parent->Children.push_back(&node);
    }
}

void RedPointCenter::Set(const std::string& key, int value) {
    RedPointConfig* node = FindKey(key);
    if (!node) return DebugUtil::Log("红点中心: 不存在红点Key: {0}, no red point has this key", key);
    if (!node->Children.empty())
        return DebugUtil::Log(
            "红点中心: 该key不是叶子节点(leaf=true为叶子节点)不能调用set方法：{0}, only leaves can be set",
            key);

    // Climbs until a node already has its value, since nothing above it can change then. With
    // nothing waiting, setting "menu.mailbox.friend" to 2 makes "menu.mailbox" and then "menu" 2
    // as well. Each event goes out before the parent is updated.
    while (node && node->Value != value) {
        node->Value = value;
        EventDispatcher::Instance().DispatchEvent(RedPointEvent(node->Index, value));
        node = node->Parent;
        if (node) value = WaitingBelow(*node);
    }
}

RedPointConfig* RedPointCenter::FindKey(const std::string& key) {
    const auto node = std::ranges::find(RedPointCfgs_, key, &RedPointConfig::Key);
    return node == RedPointCfgs_.end() ? nullptr : &*node;
}

int RedPointCenter::Get(const std::string& key) {
    const RedPointConfig* node = FindKey(key);
    return node ? node->Value : 0;
}
