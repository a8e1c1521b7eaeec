/*
 * Sends a player short of diamonds to the piggy bank or the shop, and passes `back` along either
 * way.
 */
#include "levelwindows/LackOfDiamonds.h"

#include "ads/AdSubSystem.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"

LackOfDiamonds::Way LackOfDiamonds::LeadOut(const std::string& place, Callback<> back) {
    auto& ads = AdSubSystem::Instance();
    if (!ads.CanShowInGamePiggyBank()) {
        // The bool is dropped, so `back` runs alike for either value.
        PurchaseSubSystem::Instance().OpenShopPanel([back](bool) { back(); });
        return Way::Shop;
    }
    const PiggyBankDataJson* bank = ads.GetCurPiggyBank();
    // Without a bank, the id sent is 0.
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_PIGGY_BANK, std::to_string(bank ? bank->id : 0),
                           std::to_string(ads.GetPiggyBankPhase()), place);
    ads.ShowInGamePiggyBank(std::move(back));
    return Way::PiggyBank;
}
