#include <gtest/gtest.h>

#include "activity/ActivitySubSystem.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Touch.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/EventHome.h"
#include "ui/UIManager.h"

namespace {

// Somebody in the barn of Thanksgiving, before its slot machine.
class BarnWindowTest : public EventTest {
protected:
    BarnWindowTest() : EventTest({2026, 11, 5, 12}) {
        EXPECT_TRUE(ActivitySubSystem::Instance().GetActivity<ActivityThanksGiving2021>());
        EXPECT_TRUE(ComesToRest());
    }
    static int Pumpkins() { return UserData::Instance().GetRes(ResourceId::ThanksGivingCoin); }
};

// The lesson leads his finger to a turn that counts. Without a pumpkin he hears where they grow.
TEST_F(BarnWindowTest, TheLessonIsATurnLikeAnyOther) {
    constexpr int lesson = 4990121;
    const char* machine = ActivityThanksGiving2021::SlotWindow;
    StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep.Remove(lesson);
    GuideSubSystem::Instance().Init();
    UserData::Instance().SetRes(ResourceId::ThanksGivingCoin, 3);
    UIManager::Instance().OpenActivityWindow(machine);
    const auto hole = [] {
        const SceneObject* shown = SceneObject::FindActive("Hole");
        return shown ? Touch::PlaceOn(*shown) : std::nullopt;
    };
    ASSERT_TRUE(Comes([&] { return hole().has_value(); }));
    Tap(*hole());
    EXPECT_EQ(Pumpkins(), 2);
    UserData::Instance().SetRes(ResourceId::ThanksGivingCoin, 0);
    ASSERT_TRUE(Press(machine, "Root/MiddleGroup/ButtonSpin"));
    EXPECT_TRUE(Comes([] {
        return UIManager::Instance().GetOpenedWindowByPath("ThanksGiving/UIThanksGivingMsgBoxWithTexture");
    }));
}

}  // namespace
