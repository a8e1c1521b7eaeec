#include "social/MailModel.h"

#include "core/events/EventDispatcher.h"
#include "engine/system/Pending.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"

static StorageList<int>& Waiting() {
    return StorageManager::Instance().GetStorage<StorageMain>()->MailData.RoomRewards;
}

std::vector<RoomRewardMail> MailModel::MailList() const {
    std::vector<RoomRewardMail> letters;
    for (const int id : Waiting())
        if (const RoomRewardJson* row = HomeDataConfigManager::Instance().GetRoomNodeReward(id))
            letters.emplace_back(*row);
    return letters;
}

void MailModel::SendRoomNodeRewardMail(const std::vector<const RoomRewardJson*>& rows) {
    for (const RoomRewardJson* row : rows) Waiting().Add(row->id);
    if (HasUnReadMail()) EventDispatcher::Instance().DispatchEvent("THERE_IS_UNREAD_MAIL");
}

void MailModel::RemoveMail(const RoomRewardMail& mail) { Waiting().Remove(mail.ID()); }

void MailModel::TakeRoomLetters(Callback<> done) {
    Pending("MailModel::TakeRoomLetters");
    done();
}
