#include "activity/events/RoomEvent.h"

#include <fmt/format.h>

#include <algorithm>

#include "activity/ActivityDataManager.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UINameConst.h"
#include "util/ConstDefine.h"

using enum BiEventRovanti::GameEventType;
using enum BiEventRovanti::ItemChangeReason;

namespace {

const RoomEvent thanksgiving{
    .type = ActivityType::ThanksGiving2021,
    .currency = ResourceId::ThanksGivingCoin,
    .name = "ThanksGiving",
    .reportName = "ThanksGiving2021",
    .giftVideo = ConstDefine::ThanksGivingGift,
    .reason = ITEM_CHANGE_REASON_THANKSGIVING,
    .giftReason = ITEM_CHANGE_REASON_THANKSGIVING,
    .firstLesson = 4990101,
    .hidesEntrance = true,
    .curtain = UINameConst::UIThanksGivingTransition,
    .entered = GAME_EVENT_THANKSGIVING_ICON,
    .giftShop = GAME_EVENT_THANKSGIVING_BUNDLE_OPEN,
};

const RoomEvent christmas{
    .type = ActivityType::Christmas2021,
    .currency = ResourceId::ChristmastBell,
    .name = "Christmas",
    .reportName = "Christmas2021",
    .giftVideo = ConstDefine::ChristmasGift,
    .reason = ITEM_CHANGE_REASON_XRISMAS,
    .giftReason = ITEM_CHANGE_REASON_XRISMAS_GIFT,
    .firstLesson = 4990201,
    .hidesEntrance = true,
    .invites = true,
    .curtain = UINameConst::UIChristmasTransition,
    .ready = GAME_EVENT_XRISMAS_RES_DOWNLOAD_OVER,
    .failed = GAME_EVENT_XRISMAS_RES_DOWNLOAD_FAILED,
    .entered = GAME_EVENT_XRISMAS_ICON_CLICK,
    .giftShop = GAME_EVENT_XRISMAS_PACK_SHOW,
    .invited = GAME_EVENT_XRISMAS_SLOGAN_SHOW,
    .accepted = GAME_EVENT_XRISMAS_SLOGAN_CLICK,
};

const RoomEvent valentine{
    .type = ActivityType::Valentine2022,
    .currency = ResourceId::ValentineFlower,
    .name = "ValentineDay",
    .reportName = "Valentine2022",
    .giftVideo = ConstDefine::ValentineGift,
    .reason = ITEM_CHANGE_REASON_VALENTINE,
    .giftReason = ITEM_CHANGE_REASON_VALENTINE_GIFT,
    .firstLesson = 4990301,
    .invites = true,
    .curtain = UINameConst::UIValentineTransition,
    .ready = GAME_EVENT_VALENTINE_RES_DOWNLOAD_OVER,
    .entered = GAME_EVENT_VALENTINE_ICON_CLICK,
    .giftShop = GAME_EVENT_VALENTINE_PACK_SHOW,
};

const RoomEvent easter{
    .type = ActivityType::Easter2022,
    .currency = ResourceId::EasterEgg,
    .name = "Easter",
    .reportName = "Easter2022",
    .giftVideo = ConstDefine::EasterDayGift,
    .videosBegin = DailyLimit::Begins::WithFirst,
    .reason = ITEM_CHANGE_REASON_EASTER_EGG,
    .giftReason = ITEM_CHANGE_REASON_EASTER_EGG,
    .ready = GAME_EVENT_EASTER_RES_DOWNLOAD_OVER,
};

}  // namespace

const std::vector<RoomEvent>& RoomEvent::All() {
    static const std::vector<RoomEvent> all = {thanksgiving, christmas, valentine, easter};
    return all;
}

const RoomEvent& RoomEvent::Of(ActivityType type) {
    return *std::ranges::find(All(), type, &RoomEvent::type);
}

bool RoomEvent::HasCurrency(ResourceId resource) {
    return std::ranges::find(All(), resource, &RoomEvent::currency) != All().end();
}

void RoomEvent::Tell(Report report) {
    if (report) MirelBI::SendGameEvent(*report);
}

const RoomEventConfig& RoomEvent::Rules() const {
    const auto& tables = ActivityDataManager::Instance();
    switch (type) {
        case ActivityType::ThanksGiving2021:
            return tables.GetActivityData(&ActivityTable::activity_thanksgiving2021);
        case ActivityType::Christmas2021:
            return tables.GetActivityData(&ActivityTable::activity_christmas2021);
        case ActivityType::Valentine2022:
            return tables.GetActivityData(&ActivityTable::activity_valentine2022);
        default:
            return tables.GetActivityData(&ActivityTable::activity_easter2022);
    }
}

std::string RoomEvent::Window(const std::string& which) const {
    return fmt::format("{0}/UI{0}{1}", name, which);
}

template <class Saved>
static RoomEvent::Record RecordOf(Saved& saved, ::Saved<bool, Plain>& hasEntered) {
    return {hasEntered, saved.LastBuyCenterGift, saved.CurDayBuyCenterGiftCount, saved.LastWatchRightGift,
            saved.CurDayWatchCount};
}

RoomEvent::Record RoomEvent::Progress() const {
    StorageActivity& all = StorageManager::Instance().GetStorage<StorageMain>()->ActivityData;
    switch (type) {
        case ActivityType::ThanksGiving2021:
            return RecordOf(all.ThanksGiving2021, all.ThanksGiving2021.HasEnteredRoom);
        case ActivityType::Christmas2021:
            return RecordOf(all.Christmas2021, all.Christmas2021.HasEnteredRoom);
        case ActivityType::Valentine2022:
            return RecordOf(all.Valentine2022, all.Valentine2022.HasEnteredRoom);
        default:
            return RecordOf(all.Easter2022, all.Easter2022.FirstEggSent);
    }
}
