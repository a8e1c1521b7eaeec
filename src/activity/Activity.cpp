/*
 * Begins or resumes one opening of an event and answers the questions that go by its saved state.
 * That state lies in the progress under the event's type and is looked up at each use; only the
 * end date and the waiting guide are kept here. Init has to come first, since it creates the saved
 * entry and sets the end.
 */
#include "activity/Activity.h"

#include "activity/ActivitySchedule.h"
#include "ads/formats/ActivityControlRow.h"
#include "deco/guide/GuideSubSystem.h"
#include "levelwindows/PriceOfLosing.h"
#include "storage/Exchange.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

static StorageActivity& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData;
}
static StorageDictionary<int, StorageActivityOpenData>& Openings() { return Progress().ActivityOpenStates; }

std::string Activity::AtlasOf(const ActivityControlDataJson& row) {
    return "Activity/" + row.res_name + "/" + row.res_name + "Atlas";
}

bool Activity::Init(const ActivityControlDataJson& row) {
    const auto opening = Openings().GetOrAdd(int(Type));
    // Example: the progress holds a start of May 1 and the row says June 1. The May record moves
    // to Replaced, and a June record kept there comes back, so the dates below match and the event
    // goes on.
    if (!opening->OpenDate->empty() && opening->OpenDate.Get() != row.open_time) {
        auto& replaced = Progress().Replaced;
        const auto own =
            replaced.Find([&](const auto& other) { return other.Opening.OpenDate == row.open_time; });
        StorageReplacedOpening& place = own ? *own : *replaced.Add();
        Exchange(*opening, place.Opening);
        ExchangeActivityStorage(place);
    }
    const bool goesOn = opening->OpenDate.Get() == row.open_time;
    if (goesOn && opening->IsFinished) {
        DebugUtil::Log("Activity {0} can't open for player finished", row.res_name);
        return false;
    }
    if (!goesOn) {
        opening->OpenDate = row.open_time;
        opening->EndDate = EndOfOpening(row, DateTime::Now());
        opening->IsFinished = false;
        DebugUtil::Log("Activity {0} open at {1}", row.res_name, row.open_time);
    }
    // Taken from the progress, not the row: with own days and last_time 2, joining on the 10th
    // gives the 13th.
    end_ = ReadSavedDate(opening->EndDate).value_or(DateTime());
    if (!goesOn) {
        // Cleared before ActivityBegin, so that what joining writes isn't wiped.
        ClearActivityStorage();
        ActivityBegin();
    }
    return true;
}

// Other progress may know nothing of this opening: for that player there is none.
bool Activity::IsFinished() const {
    const auto opening = Openings().Get(int(Type));
    return !opening || opening->IsFinished;
}

void Activity::ActivityFinish() {
    if (const auto opening = Openings().Get(int(Type))) opening->IsFinished = true;
}

std::string Activity::GetLeftTimeText() const {
    return CommonUtils::GetLeftTimeString(end_.Milliseconds() - DateTime::Now().Milliseconds());
}

std::optional<PriceOfLosing> Activity::GetPriceOfLosing() const { return {}; }

bool Activity::TryGuide() {
    // The number is dropped only once the guide has started; until then each call tries again.
    if (m_GuideID_ <= 0 || !GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {m_GuideID_}))
        return false;
    m_GuideID_ = 0;
    return true;
}
