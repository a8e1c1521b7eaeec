/*
 * Keeps one fixed entry for each event with a room, and finds it by type, currency or room. An
 * entry joins constants to two functions, which fetch the event's rules and its saved progress
 * anew at each call, so it doesn't go stale when either is replaced. The lookups all search the
 * one list that All() builds at its first call; it is constant, so a reference from Of() stays
 * good while the program runs.
 */
#include "activity/events/RoomEvent.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "activity/ActivityDataManager.h"
#include "activity/formats/EventGoods.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UINameConst.h"
#include "util/ConstDefine.h"

using enum BiEventRovanti::GameEventType;
using enum BiEventRovanti::ItemChangeReason;

// Each section makes a function of its own without parameters, as the reference `Rules` needs. Its
// result shows only what the rows have in common, not an event's further columns.
template <auto section>
static const RoomEventConfig& RulesIn() {
    return ActivityDataManager::Instance().GetActivityData(section);
}

// `hasEntered` is a parameter because that field differs: Easter has FirstEggSent there. The other
// four must bear the same names in each event's record, or this doesn't compile.
template <auto event, auto hasEntered>
static RoomEvent::Record SavedIn() {
    // A reference, since the result refers to these fields: those of a local copy would be gone
    // when the function returns.
    auto& saved = StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.*event;
    // The order is that of Record. The two times share a type, and so do the two counts, so the
    // compiler wouldn't notice an exchange.
    return {saved.*hasEntered, saved.LastBuyCenterGift, saved.CurDayBuyCenterGiftCount,
            saved.LastWatchRightGift, saved.CurDayWatchCount};
}

const std::vector<RoomEvent>& RoomEvent::All() {
    // Fields have to come in the order of their declaration. What an entry leaves out is false, 0,
    // empty or its default: Easter names no `firstLesson`, so its player needs none.
    static const std::vector<RoomEvent> all = {
        {
            .type = ActivityType::ThanksGiving2021,
            .Rules = RulesIn<&ActivityTable::activity_thanksgiving2021>,
            .Progress =
                SavedIn<&StorageActivity::ThanksGiving2021, &StorageActivityThanksGiving::HasEnteredRoom>,
            .room = 901,
            .currency = EventGoods::Of(ActivityType::ThanksGiving2021).currency,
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
        },
        {
            .type = ActivityType::Christmas2021,
            .Rules = RulesIn<&ActivityTable::activity_christmas2021>,
            .Progress =
                SavedIn<&StorageActivity::Christmas2021, &StorageActivityChristmas2021::HasEnteredRoom>,
            .room = 902,
            .currency = EventGoods::Of(ActivityType::Christmas2021).currency,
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
        },
        {
            .type = ActivityType::Valentine2022,
            .Rules = RulesIn<&ActivityTable::activity_valentine2022>,
            .Progress =
                SavedIn<&StorageActivity::Valentine2022, &StorageActivityValentine2022::HasEnteredRoom>,
            .room = 903,
            .currency = EventGoods::Of(ActivityType::Valentine2022).currency,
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
        },
        {
            .type = ActivityType::Easter2022,
            .Rules = RulesIn<&ActivityTable::activity_easter2022>,
            .Progress = SavedIn<&StorageActivity::Easter2022, &StorageActivityEaster2022::FirstEggSent>,
            .room = 904,
            .currency = EventGoods::Of(ActivityType::Easter2022).currency,
            .name = "Easter",
            .reportName = "Easter2022",
            .giftVideo = ConstDefine::EasterDayGift,
            .videosBegin = DailyLimit::Begins::WithFirst,
            .reason = ITEM_CHANGE_REASON_EASTER_EGG,
            .giftReason = ITEM_CHANGE_REASON_EASTER_EGG,
            .ready = GAME_EVENT_EASTER_RES_DOWNLOAD_OVER,
        },
    };
    return all;
}

const RoomEvent& RoomEvent::Of(ActivityType type) {
    const auto event = std::ranges::find(All(), type, &RoomEvent::type);
    // Throws instead of giving a substitute, so a RoomActivity of a type without an entry can't be
    // constructed.
    if (event == All().end()) throw std::out_of_range(fmt::format("event {} has no entry", int(type)));
    return *event;
}

bool RoomEvent::HasCurrency(ResourceId resource) {
    return std::ranges::find(All(), resource, &RoomEvent::currency) != All().end();
}

ResourceId RoomEvent::CurrencyIn(int room) {
    // Compares the entry's own number, not roomID of the rules: 903 gives the currency of
    // Valentine2022.
    const auto event = std::ranges::find(All(), room, &RoomEvent::room);
    return event == All().end() ? ResourceId::NotDefined : event->currency;
}

void RoomEvent::Tell(Report report) {
    // Callers needn't ask whether an event has this report: Easter leaves `entered` out, and then
    // nothing is sent.
    if (report) MirelBI::SendGameEvent(*report);
}

std::string RoomEvent::Window(const std::string& which) const {
    return fmt::format("{0}/UI{0}{1}", name, which);
}
