/*
 * Plays the slot machine of the barn through its real window, at home on a November day. Each test
 * sets the number of pumpkins, opens the window, presses the button or taps the screen, and then
 * waits until the scene shows the result. What the player sees is compared as text, read from the
 * pictures and labels by Shown, and the pumpkins that are left tell what was paid.
 */
#include <gtest/gtest.h>

#include "activity/ActivitySubSystem.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/draw/Label.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/EventHome.h"
#include "ui/UIManager.h"
#include "util/DebugSwitches.h"

namespace {

// Somebody in the barn of Thanksgiving, before its slot machine.
class BarnWindowTest : public EventTest {
protected:
    // Both checks come before any test: without a running event there is no machine, and a home
    // that still moves could put something else on top of its window.
    BarnWindowTest() : EventTest({2026, 11, 5, 12}) {
        EXPECT_TRUE(ActivitySubSystem::Instance().GetActivity<ActivityThanksGiving2021>());
        EXPECT_TRUE(ComesToRest());
    }
    static int Pumpkins() { return UserData::Instance().GetRes(ResourceId::ThanksGivingCoin); }
    // The picture of a prize in the window, and how much of it there is.
    static std::string Shown(const std::string& place) {
        const SceneObject& prize = *Opened(machine)->Owner().Find("Root/" + place);
        if (prize.Find("Furniture")->IsActive())
            return prize.GetAt<Image>("Furniture/Mask/Icon")->sprite.Text();
        return prize.GetAt<Image>("Icon")->sprite.Text() + prize.GetAt<Label>("Icon/Text")->text;
    }

    static constexpr const char* machine = ActivityThanksGiving2021::SlotWindow;
};

// The lesson leads his finger to a turn that counts. Without a pumpkin he hears where they grow.
TEST_F(BarnWindowTest, TheLessonIsATurnLikeAnyOther) {
    constexpr int lesson = 4990121;
    // The step must be gone from the finished ones before the guide is set up again, or the lesson
    // wouldn't be due for him.
    StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep.Remove(lesson);
    GuideSubSystem::Instance().Init();
    UserData::Instance().SetRes(ResourceId::ThanksGivingCoin, 3);
    UIManager::Instance().OpenActivityWindow(machine);
    // Gives nothing as long as no hole is shown or it has no place on the screen, so it can be
    // asked again and again while waiting.
    const auto hole = [] {
        const SceneObject* shown = SceneObject::FindActive("Hole");
        return shown ? Touch::PlaceOn(*shown) : std::nullopt;
    };
    ASSERT_TRUE(Comes([&] { return hole().has_value(); }));
    Tap(*hole());
    // The tap in the lesson has paid for a turn: one of three pumpkins is gone.
    EXPECT_EQ(Pumpkins(), 2);
    UserData::Instance().SetRes(ResourceId::ThanksGivingCoin, 0);
    ASSERT_TRUE(Press(machine, "Root/MiddleGroup/ButtonSpin"));
    EXPECT_TRUE(Comes([] {
        return UIManager::Instance().GetOpenedWindowByPath("ThanksGiving/UIThanksGivingMsgBoxWithTexture");
    }));
}

TEST_F(BarnWindowTest, ThreeAlikeAreWhatHeHasWon) {
    // Two pumpkins pay for exactly the two turns below.
    UserData::Instance().SetRes(ResourceId::ThanksGivingCoin, 2);
    DebugSwitches::DebugThanksGivingSlotHit = true;
    UIManager::Instance().OpenActivityWindow(machine);
    Play(1);
    // Both kinds of prize are forced in turn, since Shown reads them from different objects.
    for (const int furniture : {1, 0}) {
        DebugSwitches::DebugThanksGivingSlotToFur = furniture;
        ASSERT_TRUE(Press(machine, "Root/MiddleGroup/ButtonSpin"));
        ASSERT_TRUE(Comes([] { return SceneObject::FindActive("RewardEffectGroup"); }));
        // The prize has to be read while the effect is on the screen. Then Item3 of each reel must
        // show the same.
        const std::string won = Shown("RewardEffectGroup/MiddleGroup");
        for (const std::string reel : {"LeftGroup", "CenterGroup", "RightGroup"})
            EXPECT_EQ(Shown("MiddleGroup/SpinGroup/" + reel + "/RewardGroup/Item3"), won) << reel;
        Play(8);  // Until he can turn it again.
    }
}

}  // namespace
