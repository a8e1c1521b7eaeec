#pragma once

#include <memory>

#include "shop/packs/PackGroupSubSystem.h"
#include "storage/resources/ResourceId.h"
#include "ui/HomeWindow.h"

struct PurchaseItem;

// The window of an offer. It sells the pack that the offer shows when it opens, also when the offer ends
// meanwhile. One of the two callbacks follows when it has gone.
class UIPackGroupBase : public HomeWindow {
public:
    // In what one of these windows differs from the others, beside the parts that its template has.
    struct Plan {
        const char *close, *buy, *title, *price;
        const char* person = nullptr;              // Where a person stands, if anybody does,
        int npc = 0;                               // who he is,
        const char* pose = "";                     // and how he looks.
        ResourceId main = ResourceId::NotDefined;  // What is shown larger than the rest.
        const char* prefix = "×";                  // Before an amount.
    };

    Callback<> BuyCB, CloseHandler;

    void SetPackGroup(const PackGroup& group, PackGroupSubSystem::Reason reason);

protected:
    explicit UIPackGroupBase(const Plan& plan) : plan_(plan) {}

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    bool NeedsRoom() const override;

    void ShowPrice();
    void ShowRewards();
    Routine KeepUpToDate();

    void OnBuyClicked();
    void OnWatchClicked();
    bool IsEarned() const;
    void OnWatched();
    void Leave();

    const Plan& plan_;
    const PackGroup* group_ = nullptr;
    const PackDataJson* pack_ = nullptr;
    const PurchaseItem* item_ = nullptr;
    std::shared_ptr<int> videos_;                  // Videos that have been watched for this pack,
    std::shared_ptr<std::vector<ResData>> given_;  // and what the last one has brought.
    bool isWatching_ = false;
};
