#pragma once

#include "engine/objects/Callback.h"
#include "protocol/BiEventNames.h"
#include "storage/resources/ResourceId.h"
#include "ui/currency/TopCurrencyType.h"
#include "ui/effects/TransformFly.h"

class UICurrencyGroupController;
struct ItemData;

// How everybody else uses the bar at the top: which slots it shows, and rewards that fly there. What needs
// the bar opens it.
class CurrencyUtils {
public:
    // The bar while it is open, or none.
    static UICurrencyGroupController* InsUi() { return insUi_.Get(); }
    static void SetInsUi(UICurrencyGroupController* bar);

    // Shows exactly these slots. `show_instant`: the others don't wait until they have been read;
    // `check_daily`: the daily gift may pop up when all are there.
    static void Show(TopCurrencyType currencyType, bool playAnimation, bool show_instant, bool check_daily);

    // Brings all numbers up to date at once, or those of some slots in so many seconds.
    static void StaticUpdate();
    static void AnimateUpdate(TopCurrencyType currencyType, float duration);
    // The player has too little energy for a level: shows him what brings more.
    static void OfferEnergy();
    // The picture in a slot, or none.
    static SceneObject* GetTransform(TopCurrencyType currencyType);
    static TopCurrencyType ResourceId2TopCurrencyType(ResourceId rewardId);
    // Where the player sees how much he has of what a price is paid in.
    static TopCurrencyType SlotOfPrice(ResourceId paidIn);

    // ---- Flights ----

    using FlyData = TransformFly::FlyData;

    // Lets icons of a resource fly from there to their slot, or to the target that `flyData` names. It gives
    // or takes nothing: whoever calls does that before. `finishFly` runs once, whatever becomes of the icons.
    static void flyRewardItem(ResourceId rid, Vec3 startPos, const FlyData& flyData = {},
                              Callback<> finishFly = {});
    // Lets icons fly from an object, from where it lies when they set out.
    static void flyRewardItem(ResourceId rid, const SceneObject& startTrans, const FlyData& flyData = {},
                              Callback<> finishFly = {});
    // A new icon of a resource; none, with an error line, when its template is missing.
    static SceneObject* CreateFlyPrefab(ResourceId resourceId);

    // ---- Spare: the game does without these ----

    // Adds slots until Pop, and calls back when icons may begin to fly.
    static void Append(TopCurrencyType currencyType, Callback<> callback);
    static void Pop();
    static void SetButtonEnabled(bool enable);
    // Gives the player an item, and lets it fly.
    static void AddItemData(const ItemData& itemData, Vec3 startPos, BiEventRovanti::ItemChangeReason r,
                            Callback<> finishFly = {});

private:
    static constexpr float untilSlotIsThere = 0.1f;

    struct Flight;
    static UICurrencyGroupController* Bar();
    static void Start(const std::shared_ptr<Flight>& flight);
    static void Land(const Flight& flight);

    inline static Ref<UICurrencyGroupController> insUi_;
};
