/*
 * Shows on one tab at a time what the player and his friends can do for each other, and carries
 * out what he taps. Friend events and changes of energy lead to Refresh, which rebuilds rows_ from
 * FBModel and derives from them what is visible. Taps on a row and on the button for all meet in
 * Do, which lets one request run at a time. PrivateAwake makes list_, so it has to run before the
 * first Refresh.
 */
#include "social/friends/InviteBackgroundController.h"

#include <algorithm>
#include <utility>

#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "network/account/AccountManager.h"
#include "social/account/SaveProgressController.h"
#include "social/friends/FBModel.h"
#include "social/friends/ShareModel.h"
#include "storage/resources/EnergyModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(InviteBackgroundController);

// Macros, because only literals standing side by side are joined: BUTTONS "LoginButton" becomes
// "Store/Image/LayoutButton/LoginButton".
#define PANEL "Store/Image/"
#define BUTTONS PANEL "LayoutButton/"

constexpr std::pair<InviteBackgroundController::TabType, const char*> tabs[] = {
    {InviteBackgroundController::Send, PANEL "StorButton"},
    {InviteBackgroundController::Ask, PANEL "DiamondButton"},
    {InviteBackgroundController::Invite, PANEL "InviteButton"}};

bool HasSignedIn() { return AccountManager::Instance().HasBindFacebook(); }

std::string Localized(const char* key) { return LocalizationManager::Instance().GetLocalizedString(key); }

const char* TextForAll(FriendRow::Type type) {
    if (type == FriendRow::Type::Take) return "&key.UI_button_take_all";
    // Give shares the text of Send, as giving to all goes on to send to the others.
    return type == FriendRow::Type::Ask ? "&key.UI_button_ask_all" : "&key.UI_button_send_all";
}

}  // namespace

void InviteBackgroundController::Open(TabType tab) {
    // A guest gets the window for signing in, whatever tab was asked for.
    HasSignedIn() ? UIManager::Instance().OpenHomeWindow(UINameConst::InviteBackground, {int(tab)})
                  : UIManager::Instance().OpenHomeWindow(UINameConst::FBLoginFirst);
}

void InviteBackgroundController::PrivateAwake() {
    for (const auto& [tab, button] : tabs)
        BindEvent(button, Bound(this, [this, tab = tab] { SelectTab(tab); }));
    BindWayOut(PANEL "close");
    BindEvent(BUTTONS "SendallButton", Bound(this, &InviteBackgroundController::DoForAll));
    BindEvent(BUTTONS "InviteButton", Bound(this, [this] { SelectTab(Invite); }));
    BindEvent(BUTTONS "InviteButton2", [] { ShareModel::Instance().SystemInvite(); });
    BindEvent(BUTTONS "LoginButton", Bound(this, [this] {
                  SaveProgressController::BindFacebook(
                      *this, Bound(this, [] { FBModel::Instance().RequestFacebookFriendsList(); }));
              }));
    list_ = std::make_unique<UIList<UIFriendItem, FriendRow>>(
        GetItem(PANEL "Scroll View"), "Viewport/Content/InviteItem", UIListLayout::Vertical,
        UIFriendItem::Tapped(Bound(this, [this](const FriendRow& row) { Do(row.type, {row.id}); })));

    const std::string diamonds =
        std::to_string(MainDataConfigManager::Instance().GlobalConfig().InviteRewardDiamond);
    SetText(PANEL "InviteItem1/Text2", "+" + diamonds);
    SetText(PANEL "InviteItem1/Text", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                          "&key.UI_social_invite_reward_msg", diamonds));
    // Energy is among them because it decides whether the button for all may take gifts. Replies
    // come as one event per gift, so three granted wishes refresh three times.
    for (const char* change : {"REFRESH_FACEBOOK_FRIENDS", "SENTTO_FRIEND_GIFT", "ASKEDFOR_FRIEND_GIFT",
                               "CLAIMED_FRIEND_GIFT", "REPLIED_FRIEND_GIFT", "ENERGY_CHANGED"})
        EventDispatcher::Instance().AddEventListener(change,
                                                     Bound(this, [this](const BaseEvent&) { Refresh(); }));
}

void InviteBackgroundController::OnOpenWindow(const Args& objs) {
    // The tabs for sending and asking need friends, so a guest lands on Invite whatever was
    // passed.
    SelectTab(HasSignedIn() ? TabType(objs.Get(0, int(Send))) : Invite);
}

// ---- What there is ----

void InviteBackgroundController::SelectTab(TabType tab) {
    if (tab == selectTabType_) return;
    selectTabType_ = tab;
    Refresh();
    for (const auto& [each, button] : tabs) {
        CommonUtils::SetVisible(GetItem("Text1", GetItem(button)), each != tab);
        CommonUtils::SetVisible(GetItem("Text2", GetItem(button)), each == tab);
    }
    // Comes last, so the tab at once shows what is known already. If the cooldown lets the request
    // through, the answer arrives as an event and refreshes again.
    FBModel::Instance().RequestFacebookFriendsList();
}

void InviteBackgroundController::Refresh() {
    rows_ = Rows();
    list_->SetDatas(rows_);
    // A bound account whose Facebook sign-in has expired counts as a guest here, so that the login
    // button comes back.
    const bool invites = selectTabType_ == Invite,
               isGuest = !HasSignedIn() || FacebookManager::Instance().HasSignInExpired();
    const auto show = [this](const char* path, bool isShown) {
        CommonUtils::SetVisible(GetItem(path), isShown);
    };
    show(PANEL "Scroll View", !rows_.empty());
    // Beside his own energy it would look as if a gift came out of that.
    show(PANEL "Energy", selectTabType_ != Send);
    show(PANEL "GivingIsFree", selectTabType_ == Send);
    show(PANEL "InviteItem1", invites);
    const auto news = FBModel::Instance().WhatIsKnown();
    // While the news is awaited nothing is said, or the player would read that he has no friends
    // before anyone has answered.
    show(PANEL "InviteItem2", !invites && !isGuest && rows_.empty() && news != FBModel::News::Awaited);
    SetText(PANEL "InviteItem2/Text",
            Localized(news == FBModel::News::Here ? "&key.UI_friends_nobody" : "&key.UI_friends_missing"));
    show(PANEL "InviteItem3", !invites && isGuest && rows_.empty());
    // Empty on the Invite tab, which has no rows, so the button for all disappears there without a
    // check of its own.
    const auto all = ForAll();
    show(BUTTONS "InviteButton", !invites && !all);
    show(BUTTONS "InviteButton2", invites);
    show(BUTTONS "LoginButton", !invites && isGuest);
    show(BUTTONS "SendallButton", !isGuest && all);
    if (all) SetText(BUTTONS "SendallButton/Text", Localized(TextForAll(*all)));
    const auto& energy = EnergyModel::Instance();
    SetText(PANEL "Energy/Root/CountText",
            std::to_string(energy.EnergyNumber()) + "/" + std::to_string(energy.MaxEnergy()));
}

// The button for all does what the first row offers, but takes nothing that the player has no room for now.
std::optional<FriendRow::Type> InviteBackgroundController::ForAll() const {
    const bool canTake = FBModel::Instance().CanClaim();
    // The waiting ones stand first in rows_. With rows Take, Take, Ask and no room for energy the
    // answer is Ask; with nothing but Take it is empty, and the button is hidden.
    for (const FriendRow& row : rows_)
        if (canTake || row.type != FriendRow::Type::Take) return row.type;
    return {};
}

std::vector<FriendRow> InviteBackgroundController::Rows() const {
    if (selectTabType_ != Send && selectTabType_ != Ask) return {};
    const auto& model = FBModel::Instance();
    const bool sends = selectTabType_ == Send;
    std::vector<FriendRow> rows;
    for (const FriendGifts::Waiting& waiting : model.FBGifts(sends)) {
        const auto sender = model.FBFriends().find(waiting.Gift.sender_facebook_id());
        // A sender who isn't among the known friends keeps his row, with default name and picture,
        // so his gift can still be answered.
        const FacebookFriendInfoModel info =
            sender == model.FBFriends().end() ? FacebookFriendInfoModel() : sender->second->Info;
        rows.push_back({sends ? FriendRow::Type::Give : FriendRow::Type::Take, waiting.Gift.gift_id(),
                        info.Name, info.AvatarUrl});
    }
    // A friend who has asked already has a Give row on the Send tab; without this check he would
    // appear a second time to be sent energy.
    const auto asks = [&](const std::string& id) {
        return std::ranges::any_of(model.FBGifts(true),
                                   [&](const auto& wish) { return wish.Gift.sender_facebook_id() == id; });
    };
    std::vector<std::shared_ptr<const FacebookFriend>> friends;
    for (const auto& [id, each] : sends ? model.FBFriendsSendingTo() : model.FBFriendsAskingFor())
        if (!sends || !asks(id)) friends.push_back(each);
    // The maps go by id; this restores the order in which Facebook named the friends.
    std::ranges::sort(friends, {}, &FacebookFriend::Order);
    for (const auto& each : friends)
        rows.push_back({sends ? FriendRow::Type::Send : FriendRow::Type::Ask, each->Info.Id, each->Info.Name,
                        each->Info.AvatarUrl});
    return rows;
}

// ---- What the player does ----

// First for those that wait. Of gifts the player takes as many as he still can today. Who gives to all gives
// to those who haven't asked, too.
void InviteBackgroundController::DoForAll() {
    const auto type = ForAll();
    if (!type) return;
    Ids ids = IdsOf(*type);
    const int left = FBModel::Instance().ClaimsLeft();
    // ClaimGifts refuses a claim above the daily limit as a whole, so it is cut here: of 25 gifts
    // with 4 left, the first 4 go. The cut to the room for energy is made there.
    if (type == FriendRow::Type::Take && int(ids.size()) > left) ids.resize(left);
    Do(*type, ids, type == FriendRow::Type::Give ? IdsOf(FriendRow::Type::Send) : Ids());
}

InviteBackgroundController::Ids InviteBackgroundController::IdsOf(FriendRow::Type type) const {
    Ids ids;
    for (const FriendRow& row : rows_)
        if (row.type == type) ids.push_back(row.id);
    return ids;
}

void InviteBackgroundController::Do(FriendRow::Type type, const Ids& ids, const Ids& thenSendTo) {
    // A tap during a running request is dropped, not kept for later.
    if (waiting_.IsHeld()) return;
    const auto ended = Bound(this, [=, this](bool isDone) {
        // Must come before the next Do, which would return at once while the hold lasts.
        waiting_.Release();
        // The second request brings its own `ended`, which then does the refreshing. It passes no
        // further friends, so the chain stops after two, and if the first fails the second isn't
        // tried.
        if (isDone && !thenSendTo.empty()) return Do(FriendRow::Type::Send, thenSendTo);
        if (isDone) FBModel::Instance().RequestGifts();  // The player has given, and may get something back.
        if (!isDone)
            CommonUtils::OpenCommonConfirmWindow({.DescString = Localized("&key.UI_friends_failed")});
        Refresh();
    });
    auto& model = FBModel::Instance();
    bool isAsked = false;
    switch (type) {
        case FriendRow::Type::Give:
            isAsked = model.ReplyGifts(ids, ended);
            break;
        case FriendRow::Type::Take:
            isAsked = model.ClaimGifts(ids, ended);
            break;
        case FriendRow::Type::Send:
            isAsked = model.SendGifts(ids, ended);
            break;
        case FriendRow::Type::Ask:
            isAsked = model.AskGifts(ids, ended);
            break;
    }
    // Held only if a request went out, as otherwise `ended` never comes to release it. For the
    // same reason `ended` has to be called later, not from within the calls above.
    if (isAsked) waiting_ = WaitingHold::Take();
}
