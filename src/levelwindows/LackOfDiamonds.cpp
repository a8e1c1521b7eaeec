#include "levelwindows/LackOfDiamonds.h"

#include <memory>

#include "ads/AdSubSystem.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "tilegame/progression/LevelPauseHold.h"

LackOfDiamonds::Way LackOfDiamonds::LeadOut(const std::string& place, Callback<> back) {
    // The level waits until the player is back.
    const auto pause = std::make_shared<LevelPauseHold>(LevelPauseHold::Take());
    const auto goBack = [pause, back = std::move(back)] {
        back();
        pause->Release();
    };
    auto& ads = AdSubSystem::Instance();
    if (!ads.CanShowInGamePiggyBank()) {
        PurchaseSubSystem::Instance().OpenShopPanel([goBack](bool) { goBack(); });
        return Way::Shop;
    }
    const PiggyBankDataJson* bank = ads.GetCurPiggyBank();
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_PIGGY_BANK, std::to_string(bank ? bank->id : 0),
                           std::to_string(ads.GetPiggyBankPhase()), place);
    ads.ShowInGamePiggyBank(goBack);
    return Way::PiggyBank;
}
