/*
 * The server's side of the mailbox: it fetches letters, settles claims that were left open, and
 * takes letters. RequestMailList sends up to three questions, whose answers fill serverMails_,
 * close notes and collect thanks_. A claim runs from ClaimServerMail through the notes and
 * SendClaim to Pay. Open notes that the server confirms end in Pay too, so goods are given in one
 * place. taken_ keeps a late list from bringing back a paid letter.
 */
#include <algorithm>
#include <utility>

#include "ads/AdDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"
#include "social/mail/MailModel.h"
#include "social/mail/ServerMail.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

// Kept in the saved profile, so a thanks once shown isn't asked for again after a restart.
StorageList<std::string>& Thanked() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.ClaimedMailReward;
}

void LogFailure(ErrorCode code, const std::string& reason, const google::protobuf::Message*) {
    DebugUtil::LogWarning("OnRequestMailsError : {0} {1}", ErrorCode_Name(code), reason);
}

}  // namespace

PresentNotes::Saved& MailModel::Saved() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.ClaimingMails;
}

void MailModel::InitImmediately() {
    notes_.Listen();
    // Letters and thanks were fetched for the profile that is now replaced. taken_ stays here and
    // is emptied only when the player changes.
    EventManager::Instance().Subscribe<ProfileReplacedEvent>(
        Bound(this, [this](const ProfileReplacedEvent&) { ForgetNews(); }));
    AccountManager::Instance().PlayerChanging.Add(Bound(this, [this] {
        ForgetNews();
        taken_.clear();
    }));
}

void MailModel::ForgetNews() {
    serverMails_.clear();
    thanks_.clear();
    // Lets the next RequestMailList ask for thanks again.
    hasAskedForThanks_ = false;
}

// ---- What there is ----

void MailModel::RequestMailList() {
    // Cleared even when the server is out of reach, so the letters at hand count as untried again.
    tried_.clear();
    if (!APIManager::Instance().CanReachServer()) return;
    AskForLetters();
    AskForNoted();
    // The flag is set by the asking, not by the answer, so thanks are requested once until
    // ForgetNews runs.
    if (!std::exchange(hasAskedForThanks_, true)) AskForThanks();
}

void MailModel::AskForLetters() {
    DebugUtil::Log("Start RequestMailList");
    // The player is noted when the question goes out; an answer that arrives for somebody else is
    // dropped. The other two questions do the same.
    const auto answered = [this, player = notes_.Player()](const SListMail& answer) {
        if (player != notes_.Player()) return;
        DebugUtil::Log("OnResponseMailList success , mails count : {0}", answer.mails_size());
        // Letters already listed keep their object instead of getting a new one, because
        // ClaimServerMail recognises a letter by its pointer.
        for (const Mail& mail : answer.mails())
            if (!taken_.contains(mail.mail_id()) &&
                std::ranges::find(serverMails_, mail.mail_id(), &ServerMail::MailID) == serverMails_.end())
                serverMails_.push_back(std::make_shared<ServerMail>(mail));
        if (HasUnReadMail()) EventDispatcher::Instance().DispatchEvent("THERE_IS_UNREAD_MAIL");
    };
    APIManager::Instance().Send<CListMail, SListMail>({}, Bound(this, answered), LogFailure);
}

void MailModel::AskForNoted() {
    CCheckClaimMails request;
    for (const std::string& id : notes_.Open()) request.add_mail_ids(id);
    if (request.mail_ids().empty()) return;
    const auto answered = [this, player = notes_.Player()](const SCheckClaimMails& answer) {
        // While the storage is in conflict nothing is paid or dropped; the notes stay open for the
        // next request.
        if (player != notes_.Player() || StorageManager::Instance().InConflict()) return;
        for (const std::string& id : notes_.Open()) {
            const auto found = answer.check_result().find(id);
            // The server has said nothing about this one, so its note stays.
            if (found == answer.check_result().end()) continue;
            // A confirmed claim is paid now, with the id as title since the letter itself may not
            // be at hand. Otherwise the note goes, and MailList can show the letter again.
            if (found->second)
                notes_.ShowLater(Pay(id, id));
            else
                notes_.Remove(id);
        }
    };
    APIManager::Instance().Send<CCheckClaimMails, SCheckClaimMails>(request, Bound(this, answered),
                                                                    LogFailure);
}

void MailModel::AskForThanks() {
    CCheckClaimMails request;
    for (const MailClaimRewardDataJson& row : AdDataConfigManager::Instance().table.mailclaimreward)
        if (!Thanked().Contains(row.mail_id)) request.add_mail_ids(row.mail_id);
    // An empty question isn't sent.
    if (request.mail_ids().empty()) return;
    const auto answered = [this, player = notes_.Player()](const SCheckClaimMails& answer) {
        if (player != notes_.Player()) return;
        for (const auto& [id, isClaimed] : answer.check_result())
            if (isClaimed) thanks_.push_back(id);
    };
    APIManager::Instance().Send<CCheckClaimMails, SCheckClaimMails>(request, Bound(this, answered),
                                                                    LogFailure);
}

bool MailModel::ClaimMailClaimReward() {
    if (thanks_.empty()) return false;
    // Copied, because the next line removes the element it comes from.
    const std::string id = thanks_.front();
    // Gone before the window is tried, so a thanks that can't be shown doesn't block those behind
    // it.
    thanks_.erase(thanks_.begin());
    const auto& rows = AdDataConfigManager::Instance().table.mailclaimreward;
    const auto row = std::ranges::find(rows, id, &MailClaimRewardDataJson::mail_id);
    if (row == rows.end() || !UIManager::Instance().OpenWindow(row->open_ui, Args{row->param})) return false;
    // Recorded only once the window has opened; until then a later request may bring this thanks
    // back.
    Thanked().Add(id);
    return true;
}

// ---- Taking a letter ----

void MailModel::ClaimServerMail(const std::shared_ptr<const ServerMail>& mail, Callback<> taken,
                                Callback<> refused) {
    const std::string id = mail->MailID();
    // Holds the letter as well as its id, so the title can still be read if the list has been
    // emptied in the meantime.
    const auto ended = [=, this](const std::vector<std::string>& given) {
        if (given.empty()) return refused();
        Pay(id, mail->GetTitle());
        taken();
    };
    // Compares pointers, so a letter that a window still holds from before ForgetNews is refused
    // without asking the server.
    const bool isThere = std::ranges::count(serverMails_, mail);
    const auto ask = [id](const Callback<PresentNotes::Answer>& answered) { SendClaim(id, answered); };
    if (!isThere || !notes_.Ask({{id, mail->GetRewards()}}, ask, Bound(this, ended))) refused();
}

void MailModel::SendClaim(const std::string& id, const Callback<PresentNotes::Answer>& answered) {
    const auto claimed = [=](const SClaimMail& answer) {
        // Only an answer that names this very letter counts as a claim.
        if (answer.mail_id() == id) {
            DebugUtil::Log("Claimed mail : {0} success", id);
            return answered(std::vector{id});
        }
        DebugUtil::LogError("Req claim mail {0}, response ok {1}", id, answer.mail_id());
        answered({});
    };
    const auto failed = [=](ErrorCode code, const std::string& reason, const SClaimMail* answer) {
        DebugUtil::LogWarning("OnClaimError : {0} {1}", ErrorCode_Name(code), reason);
        // The notes need to know what kind of failure it was, so code and answer are passed on
        // instead of a plain refusal.
        answered(PresentNotes::Failure(code, answer));
    };
    DebugUtil::Log("Claim mail Id : {0}", id);
    CClaimMail request;
    request.set_mail_id(id);
    APIManager::Instance().Send<CClaimMail, SClaimMail>(request, claimed, failed);
}

// The goods in, the note out and the letter gone, all in this call.
PresentNotes::Goods MailModel::Pay(const std::string& id, const std::string& title) {
    // Marked first, so a list that was requested before the claim can't add the letter again.
    taken_.insert(id);
    std::erase_if(serverMails_, [&id](const auto& mail) { return mail->MailID() == id; });
    // What is given comes from the note, not from the letter. Removing the note hands over its
    // goods, so the note that pays is gone by the time they are given.
    return UserData::Instance().Give(notes_.Remove(id),
                                     {BiEventRovanti::ITEM_CHANGE_REASON_MAIL_SYSTEM, title});
}
