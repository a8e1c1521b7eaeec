/*
 * Shows a bubble of rewards over a button at home and checks its texts and how it closes. A small
 * test of the recorder that joins a player's actions follows.
 */
#include "activity/spare/TipRewardController.h"

#include <gtest/gtest.h>

#include "activity/ActionRecorder.h"
#include "engine/draw/Label.h"
#include "engine/ui/Touch.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/TimeUtils.h"

namespace {

// Null when no bubble is active, so it also tells whether one is open.
SceneObject* Bubble() { return SceneObject::FindActive("TipReward/Root/RewardGroup"); }

// Six rewards have five places. A tap on them leaves the bubble open, and one beside it closes it.
Routine LookAtRewards() {
    auto* tip = UIManager::Instance().OpenWindow<TipRewardController>(UINameConst::TipReward);
    // Each reward is an id and an amount, with '#' between the rewards. The amount of the first is
    // a time in seconds: 1800 is shown as 30m.
    tip->ShowTipMsg("302,1800#201,500#101,20#2,1#3,1#4,1",
                    *SceneObject::FindActive("Bottom/MsgUI/BtnNextGoToLevel"));
    co_await Seconds(1);
    std::string amounts;
    for (const auto& slot : Bubble()->Children()) amounts += slot->GetAt<Label>("QuantityText")->text + " ";
    EXPECT_EQ(amounts, "×" + TimeUtils::InOwnUnits("30m") + " ×500 ×20 ×1 ×1 ");
    Gallery::Take("tip_reward");

    const auto tap = [](Vec2 place) {
        Touch::Press(1, place);
        Touch::Release(1);
    };
    // The place is asked of the bubble itself, so the tap hits it wherever it was laid out.
    tap(*Touch::PlaceOn(*Bubble()));
    co_await Seconds(0.5f);
    EXPECT_TRUE(Bubble());
    tap({20, 700});
    co_await Seconds(0.5f);
    EXPECT_FALSE(Bubble());
}

TEST(TipRewardPictures, AreTaken) { Gallery::Visit(Gallery::WayHome, LookAtRewards); }

TEST(ActionRecorderTest, JoinsWhatThePlayerDid) {
    ActionRecorder recorder;
    for (const char* action : {"open", "buy", "close"}) recorder.DoAction(action);
    EXPECT_EQ(recorder.ToString(), "open|buy|close");
}

}  // namespace
