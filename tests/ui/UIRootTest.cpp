/*
 * Tests three services of the UI root on windows that the fixture provides: the reports of which
 * windows surrounded an event, the choice of a template by the shape of the screen, and the moving
 * of an object back into a given area. The reports are read from the queue of BIManager, the other
 * two from the objects themselves.
 */
#include "ui/UIRoot.h"

#include "engine/draw/Renderer.h"
#include "engine/objects/Template.h"
#include "engine/ui/UIRect.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "support/Windows.h"

namespace {

namespace Protocol = QuorraKit::Network::API::Protocol;

class UIRootTest : public WindowsTest {
protected:
    static UIRoot& Root() { return UIRoot::Instance(); }
};

TEST_F(UIRootTest, ReportsTheWindowsAroundAnOffer) {
    // Counts from the end, so 1 is the newest event. The report lies serialized in the payload of
    // its envelope and has to be parsed in a second step.
    const auto report = [](std::size_t fromEnd) {
        Protocol::BiEvent envelope;
        Protocol::BiEventRovanti report;
        const auto waiting = BIManager::Instance().WaitingEvents();
        envelope.ParseFromString(waiting.at(waiting.size() - fromEnd)->SerializeAsString());
        report.ParseFromString(envelope.payload());
        const auto& event = report.game_event();
        return event.data1() + " " + event.data2() + " " + event.data3();
    };
    for (const char* path : {"A", "B", "Quick", "A"}) Windows().OpenWindow(path);
    Root().TriggerWindowEvent("offer", true, "why");
    EXPECT_EQ(report(1), "offer B|A why");
    // After the openings A, B, Quick, A this lists the first three, newest first. The flag given
    // with the offer leaves out Quick as well.
    Root().TriggerWindowEvent("other", false);
    EXPECT_EQ(report(1), "other Quick|B|A ");

    const TouchMaskHold hold = TouchMaskHold::Take();
    EXPECT_EQ(report(1), "other Quick|B|A ") << "the mask is no place where a player was";
    Windows().CloseWindow("B", true);
    // The next real window brings one more report for each of the two events, in the order in
    // which they were triggered, so the offer is the last but one.
    Windows().OpenWindow("B");
    EXPECT_EQ(report(2), "offer B why");
    EXPECT_EQ(report(1), "other B ");
}

TEST_F(UIRootTest, SquarishScreensMayHaveTheirOwnTemplates) {
    for (const char* path : {"Prefabs/UI/A_Pad", "Loading/B_Pad"})
        files[path] = R"({"children": [{"name": "Button"}, {"name": "Pad"}]})";
    // 1000 by 500 is 2:1, and 1000 by 750 is 4:3. Only the second takes the _Pad templates, and
    // Quick has none, so it keeps its usual one.
    for (const int height : {500, 750}) {
        Renderer::Choose(Renderer::Target::Nothing, 1000, height);
        for (const char* path : {"A", "B", "Quick"}) {
            const SceneObject& window = Windows().OpenWindow(path)->Owner();
            EXPECT_EQ(window.Find("Pad") != nullptr, height == 750 && path != std::string("Quick")) << path;
        }
        Windows().CloseAllWindows();
    }
}

TEST_F(UIRootTest, TakesThingsBackIntoTheScreen) {
    SceneObject& room = *Root().mRoot;
    SceneObject& thing = SceneObject::Make("Thing", &room);
    thing.Add<UIRect>().SetSize({100, 60});
    SceneObject& safe = SceneObject::Make("Safe", &room);
    safe.Add<UIRect>().SetSize(room.Rectangle()->Size() - Vec2{200, 0});
    safe.Get<UIRect>()->SetAnchored({20, 0});  // 120 units are lost at the left, and 80 at the right.
    // The thing reaches 50 to each side and 30 up from its centre. At the left it stops at -half.x
    // + 120 + 50, at the right at half.x - 80 - 50, and at the top at half.y - 30.
    const Vec2 half = room.Rectangle()->Size() / 2;
    const struct {
        Vec2 at, fitted;
        bool isMoved;
    } cases[] = {
        {{10, -20}, {10, -20}, false},
        {{-5000, 10}, {-half.x + 170, 10}, true},
        {{5000, 5000}, {half.x - 130, half.y - 30}, true},
    };
    for (const auto& [at, fitted, isMoved] : cases) {
        thing.Rectangle()->SetAnchored(at);
        EXPECT_EQ(Root().FitUIPos(thing, &safe), isMoved);
        EXPECT_NEAR((thing.Rectangle()->Anchored() - fitted).Length(), 0, 0.01f) << at.x;
    }
}

}  // namespace
