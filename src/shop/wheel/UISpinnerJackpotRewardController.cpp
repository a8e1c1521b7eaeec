/*
 * Shows either a whole set, tile by tile, or a single reward, depending on the set it is opened
 * with. Both buttons end in Leave, which closes the window and then runs the opener's callback, so
 * that the opener can go on. The prize isn't handed over here.
 */
#include "config/localization/LocalizationManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/inventory/UINewTilePreviewController.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "levelwindows/victory/RewardCell.h"
#include "storage/resources/ResData.h"
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

namespace {

constexpr float secondsBetweenTiles = 0.05f;

// The jackpot: all tiles of a set, which can be used at once, or what has taken their place.
class UISpinnerJackpotRewardController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn/BtnDisplayReturn", Bound(this, [this] { Leave(); }));
        BindEvent("Root/ButtonPreview", Bound(this, [this] {
                      // With a set, the button puts it to use before leaving. Without one it only
                      // claims, which fits the two texts chosen in OnOpenWindow.
                      if (set_) InventorySubSystem::Instance().SetCurTile(set_);
                      Leave();
                  }));
    }

    // With the entry to show, the set, or 0, and what follows.
    void OnOpenWindow(const Args& objs) override {
        const ResData prize = objs.Get(0, ResData());
        set_ = objs.Get(1, 0);
        closed_ = objs.Get(2, Callback<>());
        // The set decides which of the two groups is seen: 0 means the plain reward.
        CommonUtils::SetVisible(GetItem("Root/RewardGroup"), !set_);
        CommonUtils::SetVisible(GetItem("Root/RewardJackpotGroup"), set_);
        if (set_ != 0)
            Start(ShowTiles());
        else if (SceneObject* cell = prize.id != 0 ? GetItem("Root/RewardGroup/PropsReward") : nullptr)
            RewardCell::Fill(*cell, prize, prize.NumString("×"));
        SetText("Root/ButtonPreview/Text",
                LocalizationManager::Instance().GetLocalizedString(set_ ? "&key.UI_spin_win_button_usenow"
                                                                        : "&key.UI_button_claim_text"));
    }

    // They come one after the other.
    Routine ShowTiles() {
        // The faces have to be in place before the loop below walks through the tiles.
        UINewTilePreviewController::ShowFaces(GetItem("Root/RewardJackpotGroup/Tiles/Tile"), set_);
        GetItem<Animator>("Root/RewardJackpotGroup")->Play("appear2");
        SceneObject& tiles = *GetItem("Root/RewardJackpotGroup/Tiles");
        for (const auto& tile : tiles.Children()) {
            if (!tile->IsActive()) continue;  // The pattern.
            tile->Get<Animator>()->Play("Play");
            // The wait follows each start, so the first tile comes at once and the tenth after
            // 0.45 seconds.
            co_await Seconds(secondsBetweenTiles);
        }
    }

    // closed_ is given in OnOpenWindow.
    void Leave() { CloseWindowWithinUIMgr(true, closed_); }

    Callback<> closed_;
    int set_ = 0;
};
REGISTER_WINDOW(UISpinnerJackpotRewardController);

}  // namespace
