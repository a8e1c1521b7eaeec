/*
 * Opens the currency bar on demand and sends icons of a reward to one of its slots. A flight is a
 * shared record that goes through three steps: Start asks the bar for the slot, a short wait lets
 * it appear before the icons set out, and Land reports the end, counts the number up and gives the
 * slot back. The bar may close between these steps, so the flight holds it by a Ref and tests it
 * again before each use.
 */
#include "ui/currency/CurrencyUtils.h"

#include "assets/ResourcesManager.h"
#include "core/audio/AudioManager.h"
#include "core/timers/TimeScheduler.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/PathManager.h"

namespace {

constexpr float countingTime = 1;

const char* IconOf(ResourceId id) {
    switch (id) {
        case ResourceId::Diamond:
            return "Efx_Currency_diamond";
        case ResourceId::Energy:
        case ResourceId::infinity_energy:
            return "Efx_Currency_heart";
        default:
            // Whatever has no picture of its own flies as this one, coins included.
            return "Efx_Currency_glod";
    }
}

const char* SoundOf(ResourceId id) {
    switch (id) {
        case ResourceId::Diamond:
            return "sfx_add_diamond";
        case ResourceId::Coin:
            return "sfx_coin_fly";
        default:
            return "sfx_multiple_item_fly";
    }
}

}  // namespace

void CurrencyUtils::SetInsUi(UICurrencyGroupController* bar) { insUi_ = bar; }

UICurrencyGroupController* CurrencyUtils::Bar() {
    // Opening has to set insUi_ through SetInsUi before it returns; otherwise the result is null,
    // which is why callers test it.
    if (!insUi_) UIManager::Instance().OpenHomeWindow(UINameConst::UICurrencyGroup);
    return insUi_.Get();
}

void CurrencyUtils::Show(TopCurrencyType currencyType, bool playAnimation, bool show_instant,
                         bool check_daily) {
    UICurrencyGroupController* bar = Bar();
    if (!bar) return;
    bar->ShowInstant = show_instant;
    bar->CheckDaily = check_daily;
    bar->Show(currencyType, playAnimation);
}

void CurrencyUtils::StaticUpdate() { AnimateUpdate(TopCurrencyType::All, 0); }

void CurrencyUtils::AnimateUpdate(TopCurrencyType currencyType, float duration) {
    if (auto* bar = Bar()) bar->UpdateText(currencyType, duration);
}

void CurrencyUtils::OfferEnergy() {
    PackGroupSubSystem::Instance().CheckPopupForLack(PackGroupPopupType::LackOfEnergy, {}, [] {
        UIManager::Instance().OpenWindow(UINameConst::UIBuyEnergy);
    });
}

SceneObject* CurrencyUtils::GetTransform(TopCurrencyType currencyType) {
    const auto* bar = Bar();
    return bar ? bar->GetIconTransform(currencyType) : nullptr;
}

TopCurrencyType CurrencyUtils::ResourceId2TopCurrencyType(ResourceId rewardId) {
    switch (rewardId) {
        case ResourceId::Diamond:
            return TopCurrencyType::Diamond;
        case ResourceId::Coin:
            return TopCurrencyType::Coin;
        case ResourceId::Energy:
        case ResourceId::infinity_energy:
            return TopCurrencyType::Energy;
        default:
            return TopCurrencyType::Item;
    }
}

TopCurrencyType CurrencyUtils::SlotOfPrice(ResourceId paidIn) {
    const TopCurrencyType slot = ResourceId2TopCurrencyType(paidIn);
    // A price in EasterEgg maps to Item first and so ends at ChristmasBell; only energy, coins and
    // diamonds keep their own slot.
    return slot == TopCurrencyType::Item ? TopCurrencyType::ChristmasBell : slot;
}

// ---- Flights ----

struct CurrencyUtils::Flight {
    ResourceId resource;
    Vec3 from;
    Ref<const SceneObject> start;  // May still move before the icons set out.
    FlyData data;
    Callback<> finish;
    Ref<UICurrencyGroupController> bar;
    // What the bar's Append gave back, kept so that Land can hand the same value to Remove.
    int appended = 0;
};

void CurrencyUtils::flyRewardItem(ResourceId rid, Vec3 startPos, const FlyData& flyData,
                                  Callback<> finishFly) {
    Start(std::make_shared<Flight>(
        Flight{.resource = rid, .from = startPos, .data = flyData, .finish = std::move(finishFly)}));
}

void CurrencyUtils::flyRewardItem(ResourceId rid, const SceneObject& startTrans, const FlyData& flyData,
                                  Callback<> finishFly) {
    // The position of now is the fallback if startTrans is gone when the icons set out.
    Start(std::make_shared<Flight>(Flight{.resource = rid,
                                          .from = startTrans.Position(),
                                          .start = &startTrans,
                                          .data = flyData,
                                          .finish = std::move(finishFly)}));
}

void CurrencyUtils::Start(const std::shared_ptr<Flight>& flight) {
    PlaySound(SoundOf(flight->resource));
    const TopCurrencyType slot = ResourceId2TopCurrencyType(flight->resource);
    flight->bar = Bar();
    // Without a bar nothing will fly, but the caller still has to hear that it is over.
    if (!flight->bar) return flight->finish();
    flight->appended = flight->bar->Append(slot);

    // The closure shares ownership of the flight and so keeps it alive through the wait.
    TimeScheduler::Schedule(untilSlotIsThere, [flight, slot] {
        if (flight->start) flight->from = flight->start->Position();
        Ref<SceneObject> target = flight->data.targetTF;
        if (!target && flight->bar) target = flight->bar->GetIconTransform(slot);
        // With no copies no callback would ever come, so Land would not run and the slot would
        // stay. A count of 0 therefore takes the same way out as a missing target or template.
        const Ref<SceneObject> icon =
            target && flight->data.objCount > 0 ? CreateFlyPrefab(flight->resource) : nullptr;
        if (!icon) return Land(*flight);
        icon->SetActive(false);
        // Over all windows, since most rewards come out of one.
        SceneObject* sky = UIRoot::Instance().mRoot->Find("UIEffect");
        TransformFly::FlyToTargetTransform(flight->from, *target, *icon, nullptr, sky, flight->data,
                                           [flight](int number) {
                                               // Copies are numbered from 0 and each later one
                                               // flies longer, so with three of them number 2 ends
                                               // the flight.
                                               if (number + 1 == flight->data.objCount) Land(*flight);
                                           });
        // All copies exist once the call above returns, so their pattern can go.
        icon->Destroy();
    });
}

// The last icon has arrived: the number runs up, and then the slot may go.
void CurrencyUtils::Land(const Flight& flight) {
    // Comes before the test for the bar, so that it runs even when the bar has closed.
    flight.finish();
    if (!flight.bar) return;
    flight.bar->UpdateText(ResourceId2TopCurrencyType(flight.resource), countingTime);
    // Takes its own copies, as the flight may be gone by the time the count is over.
    TimeScheduler::Schedule(countingTime, [bar = flight.bar, appended = flight.appended] {
        if (bar) bar->Remove(appended);
    });
}

SceneObject* CurrencyUtils::CreateFlyPrefab(ResourceId resourceId) {
    return ResourcesManager::Instance().LoadTemplate(PathManager::EffectTemplates(IconOf(resourceId)));
}
