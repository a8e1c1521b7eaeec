/*
 * Checks counters that hang in a tree of dotted keys, and the badges that show them. A value is
 * set at a leaf, its parents are worked out from it at once, and the badges follow after a frame.
 */
#include "core/events/EventDispatcher.h"
#include "engine/draw/Label.h"
#include "support/World.h"
#include "ui/RedPointCenter.h"
#include "ui/RedPointController.h"

namespace {

class RedPointTest : public WorldTest {
protected:
    RedPointTest() { Center().Init(); }

    static RedPointCenter& Center() { return RedPointCenter::Instance(); }
    static SceneObject& Badge(const char* key) {
        SceneObject& badge = SceneObject::Make(key);
        badge.Add<RedPointController>().SetData(key, &badge.Add<Label>());
        return badge;
    }
    // What a badge shows; "-" when it is hidden.
    static std::string Shown(const SceneObject& badge) {
        return badge.IsActive() ? badge.Get<Label>()->text : "-";
    }
};

TEST_F(RedPointTest, ParentsShowTheSumOfWhatWaitsBelow) {
    SceneObject& menu = Badge("menu");
    EXPECT_EQ(Shown(menu), "-");
    // Menu takes no value of its own: 1 and 2 below it make 3, setting it to 7 changes nothing,
    // and neither does an unknown key. With both leaves back at 0 the badge is hidden.
    const struct {
        const char* key;
        int value;
        const char* menu;
    } steps[] = {
        {"menu.mailbox.friend", 1, "1"}, {"menu.set.contact_us", 2, "3"}, {"menu", 7, "3"},
        {"no such key", 7, "3"},         {"menu.mailbox.friend", 0, "2"}, {"menu.set.contact_us", 0, "-"}};
    for (const auto& [key, value, shown] : steps) {
        Center().Set(key, value);
        Frame();
        EXPECT_EQ(Shown(menu), shown) << key;
    }
    Center().Set("menu.mailbox.friend", 4);
    EXPECT_EQ(Center().Get("menu.mailbox"), 4);
    EXPECT_EQ(Center().Get("menu.set"), 0);
    EXPECT_EQ(Shown(Badge("menu.mailbox")), "4") << "a window that opens later";

    // Without summing, a parent counts 1 as long as anything waits below: 5 becomes 1 here, and
    // menu adds up that 1.
    Center().FindKey("menu.mailbox")->IsSumValue = false;
    Center().Set("menu.mailbox.friend", 5);
    EXPECT_EQ(Center().Get("menu.mailbox"), 1);
    EXPECT_EQ(Center().Get("menu"), 1);
    Center().Set("menu.mailbox.friend", 0);
    EXPECT_EQ(Center().Get("menu"), 0);
}

TEST_F(RedPointTest, ABadgeMayGoWhileOthersAreTold) {
    Ref<SceneObject> first = &Badge("shopspin"), second = &Badge("shopspin");
    EventDispatcher::Instance().AddEvent("REDPOINT", [&](const BaseEvent&) {
        // The second event finds the first badge gone already, so the reference has to be asked.
        if (first) first->Destroy();
    });
    Ref<SceneObject> third = &Badge("shopspin");
    Center().Set("shopspin", 1);
    Frame();
    EXPECT_FALSE(first);
    EXPECT_EQ(Shown(*second), "1");
    EXPECT_EQ(Shown(*third), "1");
    Center().Set("shopspin", 2);
    Frame();
    EXPECT_EQ(Shown(*third), "2");
}

}  // namespace
