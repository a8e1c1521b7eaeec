#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <iterator>

#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"
#include "social/mail/MailModel.h"
#include "social/mail/ServerMail.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResData.h"
#include "storage/resources/UserData.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

// Looked up each time: the progress may be replaced.
StorageDictionary<std::string, std::string>& Notes() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.ClaimingMails;
}

// "201,500#101,5"; a place in a room has the room's number in place of an amount: "400105,1,room".
std::string WriteGoods(const std::vector<ItemData>& goods) {
    std::string text;
    for (const ItemData& item : goods)
        text += fmt::format("{}{},{}{}", text.empty() ? "" : "#", int(item.id), item.count,
                            item.is_room_node ? ",room" : "");
    return text;
}

std::vector<ItemData> ReadGoods(const std::string& text) {
    std::vector<ItemData> goods;
    for (const std::string& entry : ReadParts(text, '#')) {
        int id = 0, count = 0;
        if (std::sscanf(entry.c_str(), "%d,%d", &id, &count) != 2) continue;
        goods.emplace_back(ResourceId(id), count).is_room_node = entry.ends_with(",room");
    }
    return goods;
}

// A place that he has already stays as it is.
void OpenPlace(const ItemData& place) {
    auto& rooms = RoomManager::Instance();
    Room* room = rooms.IsRoomUnlocked(place.count) ? rooms.GetRoom(place.count) : nullptr;
    if (!room) return DebugUtil::LogError("a letter has a place in room {0}, which isn't open", place.count);
    room->Data().unlockNode(int(place.id));
}

}  // namespace

void MailModel::InitImmediately() {
    EventManager::Instance().Subscribe<ProfileReplacedEvent>(
        Bound(this, [this](const ProfileReplacedEvent&) { KeepClaim(); }));
    AccountManager::Instance().PlayerChanging.Add(Bound(this, &MailModel::ForgetPlayer));
}

// The same player goes on with other progress. What he has just asked for is to come to this one.
void MailModel::KeepClaim() {
    serverMails_.clear();
    latePresents_.clear();
    if (claim_) Notes().Set(claim_->mail->MailID(), WriteGoods(claim_->mail->GetRewards()));
}

// Nothing that was meant for one player may reach another one's purse.
void MailModel::ForgetPlayer() {
    ++playersLeft_;
    serverMails_.clear();
    taken_.clear();
    latePresents_.clear();
    Notes().Clear();
    if (claim_) EndClaim(claim_->mail->MailID(), Answer::None);
}

// ---- What there is ----

void MailModel::RequestMailList() {
    tried_.clear();
    if (!APIManager::Instance().HasServer()) return;
    AskForLetters();
    AskForNoted();
}

void MailModel::AskForLetters() {
    const auto answered = [this, left = playersLeft_](const SListMail& answer) {
        if (left != playersLeft_) return;
        for (const Mail& mail : answer.mails())
            if (!taken_.contains(mail.mail_id()) &&
                std::ranges::find(serverMails_, mail.mail_id(), &ServerMail::MailID) == serverMails_.end())
                serverMails_.push_back(std::make_shared<ServerMail>(mail));
        if (HasUnReadMail()) EventDispatcher::Instance().DispatchEvent("THERE_IS_UNREAD_MAIL");
    };
    const auto failed = [](ErrorCode code, const std::string& reason, const SListMail*) {
        DebugUtil::LogWarning("OnRequestMailsError : {0} {1}", ErrorCode_Name(code), reason);
    };
    APIManager::Instance().Send<CListMail, SListMail>({}, Bound(this, answered), Bound(this, failed));
}

void MailModel::AskForNoted() {
    CCheckClaimMails request;
    for (const auto& [id, goods] : Notes())
        if (!claim_ || claim_->mail->MailID() != id) request.add_mail_ids(id);
    if (request.mail_ids().empty()) return;
    const auto answered = [this, left = playersLeft_](const SCheckClaimMails& answer) {
        if (left != playersLeft_ || StorageManager::Instance().InConflict) return;
        for (const auto& [id, isClaimed] : answer.check_result()) {
            if (claim_ && claim_->mail->MailID() == id) continue;
            if (!isClaimed) Notes().Remove(id);
            if (isClaimed) std::ranges::copy(Pay(id, id), std::back_inserter(latePresents_));
        }
    };
    const auto failed = [](ErrorCode code, const std::string& reason, const SCheckClaimMails*) {
        DebugUtil::LogWarning("OnRequestMailsError : {0} {1}", ErrorCode_Name(code), reason);
    };
    APIManager::Instance().Send<CCheckClaimMails, SCheckClaimMails>(request, Bound(this, answered),
                                                                    Bound(this, failed));
}

std::vector<ResData> MailModel::TakeLatePresents() {
    std::vector<ResData> presents;
    for (const ItemData& item : std::exchange(latePresents_, {})) {
        if (item.is_room_node) continue;  // It is seen in its room.
        ResData& present = presents.emplace_back();
        present.id = int(item.id);
        present.num.min = present.num.max = item.count;
    }
    return presents;
}

// ---- Taking a letter ----

void MailModel::ClaimServerMail(const std::shared_ptr<const ServerMail>& mail, Callback<> taken,
                                Callback<> refused) {
    const std::string id = mail->MailID();
    if (claim_ || Notes().Contains(id) || !std::ranges::count(serverMails_, mail)) return refused();
    claim_ = Claim{mail, std::move(taken), std::move(refused)};
    Notes().Set(id, WriteGoods(mail->GetRewards()));
    StorageManager::Instance().AfterSaved(Bound(this, [this, id] { SendClaim(id); }));
}

void MailModel::SendClaim(const std::string& id) {
    if (!claim_ || claim_->mail->MailID() != id) return;
    const auto answered = [this, id](const SClaimMail& answer) {
        if (answer.mail_id() != id)
            DebugUtil::LogError("Req claim mail {0}, response ok {1}", id, answer.mail_id());
        EndClaim(id, answer.mail_id() == id ? Answer::Yes : Answer::None);
    };
    // Only a clear no is one, or a request that hasn't left this device.
    const auto failed = [this, id](ErrorCode code, const std::string& reason, const SClaimMail* answer) {
        DebugUtil::LogWarning("OnClaimError : {0} {1}", ErrorCode_Name(code), reason);
        const bool isRefused = answer ? code != UNKNOWN_ERROR : code == NETWORK_ERROR;
        EndClaim(id, isRefused ? Answer::No : Answer::None);
    };
    CClaimMail request;
    request.set_mail_id(id);
    APIManager::Instance().Send<CClaimMail, SClaimMail>(request, Bound(this, answered), Bound(this, failed));
}

void MailModel::EndClaim(const std::string& id, Answer answer) {
    if (!claim_ || claim_->mail->MailID() != id) return;  // Somebody else plays by now.
    const Claim claim = *std::exchange(claim_, {});
    if (answer == Answer::Yes) Pay(id, claim.mail->GetTitle());
    if (answer == Answer::No) Notes().Remove(id);
    answer == Answer::Yes ? claim.taken() : claim.refused();
}

// The goods in, the note out and the letter gone, all in this call.
std::vector<ItemData> MailModel::Pay(const std::string& id, const std::string& title) {
    const std::vector<ItemData> goods = ReadGoods(Notes().Get(id));
    Notes().Remove(id);
    taken_.insert(id);
    std::erase_if(serverMails_, [&id](const auto& mail) { return mail->MailID() == id; });
    for (const ItemData& item : goods)
        if (item.is_room_node)
            OpenPlace(item);
        else
            UserData::Instance().AddRes(item, BiEventRovanti::ITEM_CHANGE_REASON_MAIL_SYSTEM, title);
    return goods;
}
