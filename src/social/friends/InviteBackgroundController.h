#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "social/friends/UIFriendItem.h"
#include "ui/HomeWindow.h"
#include "ui/popups/WaitingHold.h"

// The player's friends: a page where he gives them energy, one where he asks them for some, and one to invite
// others. What waits for him stands first on the page where it belongs.
class InviteBackgroundController : public HomeWindow {
public:
    enum TabType { None, Send, Ask, Invite };

    // Opens it on a page. Who hasn't signed in yet is invited to do that first.
    static void Open(TabType tab);

private:
    using Ids = std::vector<std::string>;

    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;

    void SelectTab(TabType tab);
    void Refresh();
    std::optional<FriendRow::Type> ForAll() const;
    std::vector<FriendRow> Rows() const;
    Ids IdsOf(FriendRow::Type type) const;
    void DoForAll();
    void Do(FriendRow::Type type, const Ids& ids, const Ids& thenSendTo = {});

    TabType selectTabType_ = None;
    std::unique_ptr<UIList<UIFriendItem, FriendRow>> list_;
    std::vector<FriendRow> rows_;
    WaitingHold waiting_;
};
