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
        LeaveQuestion::OnOpenWindow(objs);
        constexpr std::pair<Loss, const char*> groups[] = {{Loss::Nothing, "Root/UnLimitEnergyGroup"},
                                                           {Loss::Energy, "Root/LoseEnergyGroup"},
                                                           {Loss::Treasure, "Root/LoseTreasureGroup"},
                                                           {Loss::Shells, "Root/ActivitySummerBeachGroup"},
                                                           {Loss::Bell, "Root/ActivityChristmasGroup"}};
        for (const auto& [loss, group] : groups) {
            CommonUtils::SetVisible(GetItem(group), loss == WorstLoss());
            SetText(std::string(group) + "/TextHint", PriceOfLosing());
        }
        if (WorstLoss() == Loss::Treasure) ShowTreasures();
    }

    void ShowTreasures() {
        for (ResData& treasure : M3GameManager::Instance()->GetAllTreasures()) {
            SceneObject* count =
                TryGetItem("Root/LoseTreasureGroup/Treasures/" + std::to_string(treasure.id));
            if (!count) continue;
            count->SetActive(true);
            SetText("Text", treasure.NumString(""), count);
        }
    }
};
REGISTER_WINDOW(UIExitController);

}  // namespace
