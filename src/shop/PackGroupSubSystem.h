#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"
#include "shop/PackGroup.h"

class UIWindow;

// Timed offers of several goods together.
class PackGroupSubSystem : public GlobalSystem<PackGroupSubSystem> {
public:
    // The player lacks something: shows an offer that has it. `close` runs when he has closed it, or at once
    // when there is none.
    virtual void CheckPopupForLack(PackGroupPopupType type, Callback<> buy, Callback<> close) {
        Pending("PackGroupSubSystem::CheckPopupForLack");
        close();
    }

    // Begins an offer for this occasion; none when there is none. And whether an offer runs.
    virtual const PackGroup* TryOpenPackGroup(PackGroupOpenCond cond, int param) {
        return Pending("PackGroupSubSystem::TryOpenPackGroup", nullptr);
    }
    virtual bool IsPackGroupIsOpening(int id) {
        return Pending("PackGroupSubSystem::IsPackGroupIsOpening", false);
    }
    std::vector<PackGroup> GetAllOpeningPackGroup() {
        return Pending("PackGroupSubSystem::GetAllOpeningPackGroup", std::vector<PackGroup>());
    }
    // Whether it is time for a look at a running offer.
    bool IsOpeningPackGroupShouldShow(int id) {
        return Pending("PackGroupSubSystem::IsOpeningPackGroupShouldShow", false);
    }
    // Opens its window; none when that doesn't come.
    UIWindow* OpenPackUI(const PackGroup& group, bool as_pop) {
        return Pending("PackGroupSubSystem::OpenPackUI", nullptr);
    }
    // A product that removes advertising has been restored: no offer sells it any more.
    void RemoveAdItemRestored(const std::string& product) {
        Pending("PackGroupSubSystem::RemoveAdItemRestored");
    }
    bool IsPackGroupBought(int id) { return Pending("PackGroupSubSystem::IsPackGroupBought", false); }
    // Shows a running offer in a level. One of the two follows.
    virtual void ShowPackGroup(const PackGroup& group, Callback<> bought, Callback<> closed) {
        Pending("PackGroupSubSystem::ShowPackGroup");
        closed();
    }

    // ---- The offers' buttons at home ----

    // Ends offers whose time is up.
    void UpdateOpeningPackGroup() { Pending("PackGroupSubSystem::UpdateOpeningPackGroup"); }
    // Which offer each button stands for, by the button's name.
    std::map<std::string, PackGroup> GetCanOpenPackGroup() {
        return Pending("PackGroupSubSystem::GetCanOpenPackGroup", std::map<std::string, PackGroup>());
    }
    // Some offers are rivals: only one of them has its button.
    bool IsFirstPriorityUIButton(const PackGroup& group) {
        return Pending("PackGroupSubSystem::IsFirstPriorityUIButton", false);
    }
    std::string GetPackLeftTimeString(const PackGroup& group) {
        return Pending("PackGroupSubSystem::GetPackLeftTimeString", std::string("--:--"));
    }
    // The key of what it says about its discount.
    std::string GetDiscount(const PackGroup& group) {
        return Pending("PackGroupSubSystem::GetDiscount", std::string());
    }
    void OpenPackGroup(const PackGroup& group) { Pending("PackGroupSubSystem::OpenPackGroup"); }
};
