/*
 * Presents one row of the room rewards as a letter. Texts are looked up by the row's keys at each
 * call, so they aren't kept here, and picture and rewards are converted from the row in the same
 * way. The letter holds a reference to the row and no copy, so the row has to outlive it.
 */
#include "home/tables/RoomRewardMail.h"

#include <string>

#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "home/formats/RoomRows.h"
#include "storage/resources/Reward.h"

int RoomRewardMail::ID() const { return row_.id; }
// The row with id 12 gives "RoomReward_12".
std::string RoomRewardMail::GetID() const { return "RoomReward_" + std::to_string(row_.id); }
std::string RoomRewardMail::GetTitle() const {
    return LocalizationManager::Instance().GetLocalizedString(row_.mailTitle);
}
std::string RoomRewardMail::GetContent() const {
    return LocalizationManager::Instance().GetLocalizedString(row_.mailDesc);
}
SpriteName RoomRewardMail::MailPic() const {
    const auto [atlas, picture] = MainDataConfigManager::GetImageData(row_.mailPic);
    // Atlas "A" and picture "b" become "A/b".
    return atlas + "/" + picture;
}
int RoomRewardMail::People() const { return row_.people; }
const std::string& RoomRewardMail::PeopleAni() const { return row_.peopleEmotion; }

std::vector<ResData> RoomRewardMail::GetRewards() const {
    std::vector<ResData> rewards;
    for (const RoomNodeReward& reward : row_.rewards) rewards.push_back(RewardOf(reward.res_id, reward.num));
    return rewards;
}
