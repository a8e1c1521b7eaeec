/*
 * Joins two kinds of letters in one mailbox: room letters, whose ids wait in the saved profile,
 * and server letters, held in memory. MailList builds the list anew at each call, room letters
 * first. ClaimMail tells the kinds apart: a room letter is paid within the call, a server letter
 * goes to ClaimServerMail and may be answered later.
 */
#include "social/mail/MailModel.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/tables/RoomRewardMail.h"
#include "social/mail/ServerMail.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"

REGISTER_COMPONENT(MailModel);

static StorageList<int>& Waiting() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.RoomRewards;
}

std::vector<MailModel::Letter> MailModel::MailList() const {
    std::vector<Letter> letters;
    // An id without a row in the tables is passed over here but keeps its place in the save.
    for (const int id : Waiting())
        if (const RoomRewardJson* row = HomeDataConfigManager::Instance().GetRoomNodeReward(id))
            letters.push_back(std::make_shared<RoomRewardMail>(*row));
    for (const auto& mail : serverMails_)
        if (!notes_.Has(mail->MailID())) letters.push_back(mail);
    return letters;
}

bool MailModel::HasUntriedMail() const {
    return std::ranges::any_of(MailList(),
                               [&](const Letter& mail) { return !tried_.contains(mail->GetID()); });
}

void MailModel::SendRoomNodeRewardMail(const std::vector<const RoomRewardJson*>& rows) {
    for (const RoomRewardJson* row : rows) Waiting().Add(row->id);
    if (HasUnReadMail()) EventDispatcher::Instance().DispatchEvent("THERE_IS_UNREAD_MAIL");
}

void MailModel::ClaimMail(const Letter& mail, Callback<> taken, Callback<> refused) {
    // Marked before the outcome is known: a refused letter counts as tried too, until
    // RequestMailList clears the marks.
    tried_.insert(mail->GetID());
    if (const auto fromServer = std::dynamic_pointer_cast<const ServerMail>(mail))
        return ClaimServerMail(fromServer, std::move(taken), std::move(refused));
    const auto* fromRoom = dynamic_cast<const RoomRewardMail*>(mail.get());
    // A letter of neither kind is refused.
    if (fromRoom && TakeRoomLetter(*fromRoom))
        taken();
    else
        refused();
}

// Paid within this call: no save has lost a letter and what it brought, and none has both.
bool MailModel::TakeRoomLetter(const RoomRewardMail& mail) {
    // Removing comes first and decides: a second claim on the same letter finds no id and brings
    // nothing.
    if (!Waiting().Remove(mail.ID())) return false;
    UserData::Instance().Give(mail.GetRewards(),
                              {BiEventRovanti::ITEM_CHANGE_REASON_MAIL_GAME, std::to_string(mail.ID())});
    InventorySubSystem::Instance().ReceiveRoomLetter(mail.ID());
    return true;
}
