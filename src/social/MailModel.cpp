/*
 * Keeps the rooms' reward letters as bare row ids in the save and builds each letter anew from the
 * home tables when it is read. Sending adds ids and announces them; collecting pays, removes and
 * reports letter after letter, then shows the total in one reward window.
 */
#include "social/MailModel.h"

#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIGetRewardController.h"

static StorageList<int>& Waiting() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.RoomRewards;
}

std::vector<RoomRewardMail> MailModel::MailList() const {
    std::vector<RoomRewardMail> letters;
    // An id without a row in the tables gives no letter and doesn't count as unread, but it stays
    // in the save.
    for (const int id : Waiting())
        if (const RoomRewardJson* row = HomeDataConfigManager::Instance().GetRoomNodeReward(id))
            letters.emplace_back(*row);
    return letters;
}

void MailModel::SendRoomNodeRewardMail(const std::vector<const RoomRewardJson*>& rows) {
    for (const RoomRewardJson* row : rows) Waiting().Add(row->id);
    // This looks at the whole box, not just at rows: an empty call still sends the event when
    // older letters wait.
    if (HasUnReadMail()) EventDispatcher::Instance().DispatchEvent("THERE_IS_UNREAD_MAIL");
}

void MailModel::RemoveMail(const RoomRewardMail& mail) { Waiting().Remove(mail.ID()); }

bool MailModel::TakeRoomLetters(Callback<> done) {
    std::vector<ResData> rewards;
    std::string words;
    // MailList() builds its own vector, so removing ids from the save doesn't disturb this loop.
    for (const RoomRewardMail& letter : MailList()) {
        words = letter.GetContent();
        const std::vector<ItemData> brought = letter.GetRewards();
        // Paid within this call: no save has lost a letter and what it brought.
        UserData::Instance().AddRes(brought, BiEventRovanti::ITEM_CHANGE_REASON_MAIL_GAME,
                                    std::to_string(letter.ID()));
        for (const ItemData& reward : brought) {
            ResData& shown = rewards.emplace_back();
            shown.id = int(reward.id);
            shown.num.min = shown.num.max = reward.count;
        }
        RemoveMail(letter);
        InventorySubSystem::Instance().ReceiveRoomLetter(letter.ID());
    }
    // Letters that brought nothing have been removed by now too.
    if (rewards.empty()) return done(), false;
    auto* shown = UIGetRewardController::Show(
        rewards, std::move(done), BiEventRovanti::ITEM_CHANGE_REASON_MAIL_GAME, {}, {}, {}, {}, false);
    // With several letters, words holds the text of the last one.
    if (shown) shown->SetCustomeTitle({}, words);
    return shown;
}
