/*
 * Keeps what the server last told of the player's gifts and turns his taps into requests about
 * them. A refresh goes in two steps: the friends come from Facebook first, then the gifts, which
 * are sorted against those friends. Sending, asking and replying go straight to the server through
 * Ask, while claims go through notes_, so that one whose answer is lost can be settled by a later
 * list. A successful change alters gifts_ first and then dispatches an event, so a listener that
 * reads the model sees the new state.
 */
#include "social/friends/FBModel.h"

#include <algorithm>
#include <utility>

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "plugins/SDK.h"
#include "protocol/error_code.pb.h"
#include "social/friends/FriendEvents.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/RedPointCenter.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

REGISTER_COMPONENT(FBModel);

constexpr float RequestCooldown = 10;
// In milliseconds, so the times that TakenToday divides by it must be in milliseconds, too.
constexpr std::int64_t day = 24 * 60 * 60 * 1000;

std::string Localized(const char* key) { return LocalizationManager::Instance().GetLocalizedString(key); }

void Tell(const std::string& text) { CommonUtils::OpenCommonConfirmWindow({.DescString = text}); }

// For requests that name friends or gifts: an error is only noted.
template <class Request, class Answer>
void Ask(const char* name, const Request& request, Callback<const Answer&> answered, Callback<bool> ended) {
    // `answered` comes before `ended`, so whoever waits for the end finds the model already
    // changed.
    const auto done = [=](const Answer& answer) {
        answered(answer);
        ended(true);
    };
    const auto failed = [=](ErrorCode code, const std::string& reason, const Answer*) {
        DebugUtil::LogWarning("{0} error : {1} {2}", name, ErrorCode_Name(code), reason);
        ended(false);
    };
    APIManager::Instance().Send<Request, Answer>(request, done, failed);
}

int DailyLimit() {
    return MainDataConfigManager::Instance().GlobalConfig().FBFriendEnergyDailyClaimLimitation;
}

// Whole division turns both times into day numbers, and the stored count holds only if they are
// equal. With 3 taken on day 100, day 101 gives 0 although the record still says 3; nothing has to
// reset it at midnight.
int TakenToday() {
    const auto saved = StorageManager::Instance().GetStorage<StorageTovel>();
    return saved->LastAcceptEnergyTime / day == CommonUtils::GetTimeStamp() / day
               ? saved->LastAcceptEnergyCount
               : 0;
}

template <class Request>
Request To(const FBModel::Ids& friends) {
    Request request;
    // Marks the message as present in the request although none of its fields is filled in.
    request.mutable_gift_info();
    for (const std::string& id : friends) request.add_target_facebook_ids(id);
    // Facebook is told while the request is being built, so before our server has answered and
    // whatever it answers.
    FacebookManager::Instance().SendRequest(friends);
    return request;
}

template <class Request>
Request Of(const FBModel::Ids& gifts) {
    Request request;
    for (const std::string& id : gifts) request.add_gift_ids(id);
    return request;
}

}  // namespace

bool FBModel::IsOpen() {
    return ConfigurationController::Instance().HasAPIServer() && SDK::Instance().loginService &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >=
               MainDataConfigManager::Instance().GlobalConfig().InviteRewardLevel;
}

// notes_ gets this as a function and not as a reference, so each call looks up the storage anew.
// What it returns is the stored record itself: a change to it is a change to the save.
PresentNotes::Saved& FBModel::Saved() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.ClaimingGifts;
}

void FBModel::InitImmediately() {
    notes_.Listen();
    AccountManager::Instance().PlayerChanging.Add(Bound(this, &FBModel::Forget));
    // Whether energy can be claimed depends on the room for it, so the dot may change without any
    // new list.
    EventDispatcher::Instance().AddEventListener("ENERGY_CHANGED",
                                                 Bound(this, [this](const BaseEvent&) { UpdateRedPoint(); }));
}

// All this belongs to one player. Answers still on their way are dropped by the comparison of
// players in their callbacks, and the cooldown goes so that the next player's first request isn't
// held back.
void FBModel::Forget() {
    fbFriends_.clear();
    hasFriends_ = false;
    news_ = News::Awaited;
    gifts_ = {};
    cooldownTick_ = 0;
    UpdateRedPoint();
}

void FBModel::Frame() { cooldownTick_ = std::max(cooldownTick_ - Clock::FrameTime(), 0.f); }

// ---- Who there is, and what waits for him ----

std::vector<FriendGifts::Waiting> FBModel::FBGifts(bool wishes) const {
    std::vector<FriendGifts::Waiting> gifts;
    // A gift with a note has been claimed already and its answer or its energy is outstanding, so
    // it isn't offered again.
    for (const auto& [id, gift] : gifts_.waiting)
        if (gift.IsWish() == wishes && !notes_.Has(id)) gifts.push_back(gift);
    // The map goes by gift id; Order brings back the order of the server's list.
    std::ranges::sort(gifts, {}, &FriendGifts::Waiting::Order);
    return gifts;
}

void FBModel::RequestFacebookFriendsList() {
    // Dropped without an event, so a caller can't count on an answer. Only this way is limited:
    // RequestGifts can be called directly at any time.
    if (cooldownTick_ > 0) return;
    cooldownTick_ = RequestCooldown;
    const auto answered = [this,
                           player = notes_.Player()](const std::vector<FacebookFriendInfoModel>& friends) {
        if (player != notes_.Player()) return;
        if (FacebookManager::Instance().HasSignInExpired()) {
            cooldownTick_ = 0;  // The player may sign in at once.
        } else {
            fbFriends_.clear();
            // Order is the number of friends stored so far: 0 for the first, 1 for the second. An
            // id that comes twice keeps its first entry and leaves no gap.
            for (const FacebookFriendInfoModel& info : friends)
                fbFriends_.try_emplace(info.Id,
                                       std::make_shared<FacebookFriend>(info, int(fbFriends_.size())));
            hasFriends_ = true;
        }
        // Only now, since the list of gifts is sorted against fbFriends_. It is asked for after an
        // expired sign-in, too, with the friends known before.
        RequestGifts();
    };
    FacebookManager::Instance().GetFBFriendInGame(Bound(this, answered));
}

void FBModel::RequestGifts() {
    // The open claims are noted when the list is asked for, not when it arrives. A claim made in
    // between may be missing from this list and would wrongly be taken for one that failed.
    const auto answered = [this, player = notes_.Player(), lost = notes_.Open()](const SListGifts& list) {
        if (player == notes_.Player()) TakeList(list, lost);
    };
    const auto ended = [this](bool isDone) {
        // A list that has come has sent its events already. After a failure an older complete list
        // goes on standing; otherwise the event lets windows stop waiting.
        if (isDone || news_ == News::Here) return;
        news_ = News::Missing;
        EventDispatcher::Instance().DispatchEvent(RefreshFacebookFriendsEvent());
    };
    Ask<CListGifts, SListGifts>("RequestGifts", {}, Bound(this, answered), Bound(this, ended));
}

void FBModel::TakeList(const SListGifts& list, const Ids& lost) {
    gifts_ = FriendGifts(list, AccountManager::Instance().GetFacebookId(), fbFriends_);
    // Without an answer from Facebook, no friends would look the same as friends not yet known, so
    // the news stays as it was.
    if (hasFriends_) news_ = News::Here;
    // During a conflict of saves no energy is given and no note removed; the claims stay open for
    // a later list. It comes before the events, so listeners see the claims settled.
    if (!StorageManager::Instance().InConflict()) SettleLost(list, lost);
    EventDispatcher::Instance().DispatchEvent(RefreshFriendMailEvent());
    EventDispatcher::Instance().DispatchEvent(RefreshFacebookFriendsEvent());
    UpdateRedPoint();
}

// What has become of claims without an answer, before this list was asked for.
void FBModel::SettleLost(const SListGifts& list, const Ids& lost) {
    for (const std::string& id : lost) {
        if (!notes_.Has(id)) continue;  // Another list has told already.
        // If the list doesn't call the gift claimed, the claim never took effect: the note goes,
        // and a gift that is still there can be claimed again. If it does, the energy is due now.
        // With two such gifts and room for one, the second keeps its note until a later list.
        const auto gift = std::ranges::find(list.gifts(), id, &Gift::gift_id);
        if (gift == list.gifts().end() || gift->gift_status() != CLAIMED)
            notes_.Remove(id);
        else if (Give(id))
            notes_.ShowLater({RewardOf(ResourceId::Energy, 1)});
    }
}

// The dot on the way to the player's friends, when there is something that he can do now.
void FBModel::UpdateRedPoint() const {
    // Granting a wish takes no room and doesn't count against the daily limit, so wishes light the
    // dot even when energy can't be claimed.
    const bool canDo = !FBGifts(true).empty() || (!FBGifts(false).empty() && CanClaim());
    RedPointCenter::Instance().Set("menu.mailbox.friend", canDo);
}

// This gift waits no longer. Its sender gets nothing more before the next list tells whether he still can.
void FBModel::TakeOff(const std::string& gift) {
    const auto found = gifts_.waiting.find(gift);
    if (found == gifts_.waiting.end()) return;
    // Before the next line, which makes `found` invalid.
    gifts_.sendingTo.erase(found->second.Gift.sender_facebook_id());
    gifts_.waiting.erase(found);
    UpdateRedPoint();
}

// ---- What friends do for each other ----

bool FBModel::SendGifts(const Ids& friends, Callback<bool> ended) {
    // False means that nothing was sent and `ended` will never be called; the other requests keep
    // to this, too.
    if (friends.empty()) return false;
    const auto sent = [this, friends](const SSendGifts&) {
        for (const std::string& id : friends) gifts_.sendingTo.erase(id);
        EventDispatcher::Instance().DispatchEvent(SenttoFriendGiftEvent(friends));
    };
    Ask<CSendGifts, SSendGifts>("SendGifts", To<CSendGifts>(friends), Bound(this, sent), ended);
    return true;
}

bool FBModel::AskGifts(const Ids& friends, Callback<bool> ended) {
    if (friends.empty()) return false;
    const auto asked = [this, friends](const SAskGifts&) {
        for (const std::string& id : friends) gifts_.askingFor.erase(id);
        EventDispatcher::Instance().DispatchEvent(AskedforFriendGiftEvent(friends));
    };
    Ask<CAskGifts, SAskGifts>("AskGifts", To<CAskGifts>(friends), Bound(this, asked), ended);
    return true;
}

bool FBModel::ReplyGifts(const Ids& gifts, Callback<bool> ended) {
    if (gifts.empty()) return false;
    const auto replied = [this](const SReplyGifts& answer) {
        // Only the gifts that the answer names are taken off; others that were asked for go on
        // waiting, though `ended` still hears true.
        for (const std::string& id : answer.gift_ids()) {
            DebugUtil::Log("Replied gift : {0}", id);
            TakeOff(id);
            EventDispatcher::Instance().DispatchEvent(RepliedFriendGiftEvent(id));
        }
    };
    Ask<CReplyGifts, SReplyGifts>("ReplyGifts", Of<CReplyGifts>(gifts), Bound(this, replied), ended);
    return true;
}

// Never below zero: if the limit drops to 10 after 15 were taken, the result is 0 and not -5.
int FBModel::ClaimsLeft() const { return std::max(DailyLimit() - TakenToday(), 0); }

bool FBModel::CanClaim() const { return ClaimsLeft() > 0 && !EnergyModel::Instance().IsEnergyFull(); }

bool FBModel::ClaimGifts(Ids gifts, Callback<bool> ended) {
    if (gifts.empty()) return false;
    const int room = EnergyModel::Instance().MaxEnergy() - EnergyModel::Instance().EnergyNumber();
    // Too many for the day refuses the whole claim, while too little room only shortens it. With 2
    // left today, 3 gifts are refused; 2 gifts with energy at 29 of 30 become 1. Whoever claims
    // for many must therefore cut to ClaimsLeft first.
    if (int(gifts.size()) > ClaimsLeft()) {
        Tell(Localized("&key.UI_gift_limit_tips_pre_text") + " " + std::to_string(DailyLimit()) + " " +
             Localized("&key.UI_gift_limit_tips_after_text"));
        return false;
    }
    if (room <= 0) {
        Tell(Localized("&key.UI_gift_no_room"));
        return false;
    }
    if (int(gifts.size()) > room) gifts.resize(room);

    std::map<std::string, PresentNotes::Goods> presents;
    for (const std::string& id : gifts) presents[id] = {RewardOf(ResourceId::Energy, 1)};
    // Copies the gifts after they were cut to the room, so the request names the same ones as the
    // notes.
    const auto ask = [gifts](const Callback<PresentNotes::Answer>& answered) {
        const auto claimed = [=](const SClaimGifts& answer) {
            answered(Ids(answer.gift_ids().begin(), answer.gift_ids().end()));
        };
        const auto failed = [=](ErrorCode code, const std::string& reason, const SClaimGifts* answer) {
            DebugUtil::LogWarning("ClaimGifts error : {0} {1}", ErrorCode_Name(code), reason);
            answered(PresentNotes::Failure(code, answer));
        };
        APIManager::Instance().Send<CClaimGifts, SClaimGifts>(Of<CClaimGifts>(gifts), claimed, failed);
    };
    const auto claimed = [=, this](const Ids& given) {
        for (const std::string& id : given) Give(id);
        // Tells whether the server granted any, even if Give had to leave the energy in its note.
        ended(!given.empty());
    };
    return notes_.Ask(std::move(presents), ask, Bound(this, claimed));
}

// The energy in, the note out, and counted, all in this call. Without room the note stays until there is
// some.
bool FBModel::Give(const std::string& gift) {
    DebugUtil::Log("claimed gift : {0}", gift);
    TakeOff(gift);
    EventDispatcher::Instance().DispatchEvent(ClaimedFriendGiftEvent(gift));
    if (EnergyModel::Instance().IsEnergyFull()) return false;
    const auto saved = StorageManager::Instance().GetStorage<StorageTovel>();
    // The count must be written before the time, since TakenToday reads the time. After 5 taken
    // yesterday this stores 0 + 1; the other way round yesterday's 5 would pass for today's and
    // make 6.
    saved->LastAcceptEnergyCount = TakenToday() + 1;
    saved->LastAcceptEnergyTime = CommonUtils::GetTimeStamp();
    // Remove hands back what the note held, so what is given is what was noted when claiming.
    UserData::Instance().Give(notes_.Remove(gift),
                              {BiEventRovanti::ITEM_CHANGE_REASON_MAIL_SYSTEM, "friend"});
    return true;
}

// Given and marked in one call, so that no kill gives it twice or not at all.
bool FBModel::TryAddFBAward() {
    const std::string& reward = MainDataConfigManager::Instance().GlobalConfig().link_fb_reward;
    auto& hasGot = StorageManager::Instance().GetStorage<StorageMain>()->CommonData.GotFacebookAward;
    // Without a configured reward nothing is marked, so one that is configured later can still be
    // given.
    if (reward.empty() || hasGot || !AccountManager::Instance().HasBindFacebook()) return false;
    DebugUtil::Log("CheckFBAward:PopUp");
    const std::vector<ResData> thanks = UserData::Instance().Give(
        RewardsOf(ItemData::ParseList(reward)), {BiEventRovanti::ITEM_CHANGE_REASON_MAIL_SYSTEM, "sign in"});
    hasGot = true;
    // The reward is in by now; without a window only the thanks are missing.
    if (auto* window = UIGetRewardController::ShowGiven(thanks, {}))
        window->SetCustomeTitle(Localized("&key.UI_thanks_title_text"),
                                Localized("&key.UI_friends_sign_in_thanks"));
    return true;
}
