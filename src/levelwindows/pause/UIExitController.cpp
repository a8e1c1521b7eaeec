/*
 * Asks before a level without a chest is left. PriceOfLosing names the one group to show and its
 * text; treasures get their counts as well. Two buttons just close the window, the third leaves
 * the level.
 */
#include "levelwindows/PriceOfLosing.h"
#include "levelwindows/pause/LeaveQuestion.h"
#include "tilegame/board/M3GameManager.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

class UIExitController : public LeaveQuestion {
    void PrivateAwake() override {
        BindEvent("Root/ButtonClose", Bound(this, &UIExitController::OnCloseClick));
        BindEvent("Root/ButtonPlayOn", Bound(this, &UIExitController::OnCloseClick));
        BindEvent("Root/ButtonExit", Bound(this, [this] { LeaveLevel(ConstDefine::InGamePauseQuit); }));
    }

    void OnOpenWindow(const Args& objs) override {
        // Keeps the flag from opening; without it, LeaveLevel would send home a player who wants
        // to end the game.
        LeaveQuestion::OnOpenWindow(objs);
        const auto price = PriceOfLosing::Now();
        const std::string group = "Root/" + price.group;
        // Hidden before the right group is shown, as that may be this very one.
        CommonUtils::SetVisible(GetItem("Root/LoseEnergyGroup"), false);  // The template shows it.
        CommonUtils::SetVisible(GetItem(group), true);
        SetText(group + "/TextHint", price.text);
        if (price.group == "LoseTreasureGroup") ShowTreasures();
    }

    void ShowTreasures() {
        for (ResData& treasure : M3GameManager::Instance()->GetAllTreasures()) {
            SceneObject* count =
                TryGetItem("Root/LoseTreasureGroup/Treasures/" + std::to_string(treasure.id));
            // Treasures without a place in the template are passed over.
            if (!count) continue;
            count->SetActive(true);
            SetText("Text", treasure.NumString(""), count);
        }
    }
};
REGISTER_WINDOW(UIExitController);

}  // namespace
