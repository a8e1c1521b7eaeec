/*
 * Builds small trees of objects and checks how they are searched, ordered, copied, moved and laid
 * out. The tests hold plain references and free nothing themselves. What is changed through one
 * object is read back by path, by kind of component or as a place in the world. The last two tests
 * do this for rectangles, whose place follows from the parent's size, the anchors and an offset.
 */
#include "engine/objects/Template.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"

namespace {

using TreeTest = WorldTest;

// Joins the names without a gap, so that names of one letter show an order as a single word.
std::string Names(const std::vector<SceneObject*>& objects) {
    std::string names;
    for (const SceneObject* object : objects) names += object->name;
    return names;
}

TEST_F(TreeTest, FindsObjectsByPathAndName) {
    SceneObject& root = SceneObject::Make("Root");
    SceneObject::Make("A", &root);
    // The first A has no children, so a search for "A/B" has to go on to this one.
    SceneObject& a = SceneObject::Make("A", &root);
    SceneObject& deep = SceneObject::Make("C D", &SceneObject::Make("B", &a));
    SceneObject& shallow = SceneObject::Make("C D", &root);
    // B and the deep "C D" are hidden along with it. Find and FindDeep still see them, FindActive
    // doesn't.
    a.SetActive(false);

    EXPECT_EQ(root.Find("A/B/C D"), &deep);  // Also below the second of two namesakes, and hidden.
    EXPECT_EQ(root.Find("B"), nullptr);
    EXPECT_EQ(root.Find(""), &root);
    // The branch of A is searched to its end before the later child of the root, though that one
    // lies higher.
    EXPECT_EQ(root.FindDeep("C D"), &deep);
    EXPECT_EQ(root.FindDeep("Root"), nullptr);
    EXPECT_EQ(SceneObject::FindActive("C D"), &shallow);
    EXPECT_EQ(SceneObject::FindActive("Root/C D"), &shallow);
    EXPECT_EQ(SceneObject::FindActive("Root/A/B"), nullptr);
    EXPECT_EQ(deep.Path(), "Root/A/B/C D");
    EXPECT_EQ(root.GetAt<Recorder>("No/Such"), nullptr);
}

TEST_F(TreeTest, SiblingsKeepTheirOrder) {
    SceneObject& a = SceneObject::Make("a");
    for (const char* name : {"b", "c", "d"}) SceneObject::Make(name);
    // The place is counted without the moved object: "bcd" is left, and a at index 2 makes it
    // "bcad".
    a.SetSiblingIndex(2);
    EXPECT_EQ(Names(SceneObject::OnStage()), "bcad");
    // An index past the end means the last place, which is 3 among four objects.
    a.SetSiblingIndex(99);
    EXPECT_EQ(a.SiblingIndex(), 3u);
    // The stage is "bcda" here. The first call takes b away from it, so the same line moves c
    // next.
    SceneObject::OnStage()[0]->SetParent(&a);
    SceneObject::OnStage()[0]->SetParent(&a);
    EXPECT_EQ(a.Child(1).name, "c");
    a.SetParent(&a.Child(0));
    EXPECT_EQ(Errors(), "a can't move below itself");
}

TEST_F(TreeTest, ComponentsAreFoundByKind) {
    SceneObject& root = Record("Root");
    SceneObject& child = Record("Child", &root);
    child.SetActive(false);
    // One Recorder on each object: the search includes the root itself and doesn't skip the hidden
    // child.
    EXPECT_EQ(root.GetAll<Component>().size(), 2u);
    EXPECT_EQ(&root.GetAll<Recorder>()[0]->Owner(), &root);
    EXPECT_EQ(child.GetUpwards<UIRect>(), nullptr);
    EXPECT_EQ(&root.GetOrAdd<Recorder>(), root.Get("Recorder"));
    EXPECT_EQ(root.Add("NoSuchClass"), nullptr);

    // Said also empties the record, so what was said while the tree was built doesn't count below.
    Recorder::Said();
    root.Add("Recorder");
    // A call by name reaches both Recorders of this object, but not the child's. It is true if
    // somebody took it; "Frame" can't be called this way.
    EXPECT_TRUE(root.Call("Told", "hello"));
    EXPECT_TRUE(root.Call("Asked"));
    EXPECT_FALSE(root.Call("Frame"));
    EXPECT_EQ(Recorder::Said(),
              "Root.Created Root.Shown Root.Told(hello) Root.Told(hello) Root.Asked Root.Asked");

    Recorder& removed = *root.Get<Recorder>();
    // A removed component is no longer found from here on, but it can still be asked whether it is
    // gone. It leaves the list with the next frame.
    root.Remove(removed);
    EXPECT_TRUE(removed.IsGone());
    EXPECT_NE(root.Get<Recorder>(), &removed);
    Frame();
    EXPECT_EQ(root.Components().size(), 1u);
}

TEST_F(TreeTest, ReferencesInAClonedTreeLeadIntoTheCopy) {
    SceneObject& outside = SceneObject::Make("Outside");
    SceneObject& original = SceneObject::Make("Original");
    original.SetActive(false);
    original.SetLocalPosition({3, 4, 5});
    SceneObject& child = Record("Child", &original);
    Recorder& recorder = original.Add<Recorder>();
    recorder.text = "kept";
    recorder.node = &child;
    recorder.other = child.Get<Recorder>();
    // One reference leads out of the tree and has to stay as it is, the other leads to its root
    // and has to become the copy.
    recorder.nodes = {&outside, &original};

    SceneObject& parent = SceneObject::Make("Parent");
    parent.SetPosition({1, 1, 1});
    SceneObject& copy = original.Clone(&parent);
    const Recorder& copied = *copy.Get<Recorder>();
    EXPECT_FALSE(copy.IsActiveSelf());
    EXPECT_EQ(copied.text, "kept");
    EXPECT_EQ(copied.node, copy.Find("Child"));
    EXPECT_EQ(copied.other, copy.GetAt<Recorder>("Child"));
    EXPECT_EQ(copied.nodes[0], &outside);
    EXPECT_EQ(copied.nodes[1], &copy);
    // The local place is kept: (1, 1, 1) and (3, 4, 5) make (4, 5, 6). With true, as below, the
    // place in the world is kept instead.
    EXPECT_EQ(copy.Position(), Vec3(4, 5, 6));
    EXPECT_EQ(original.Clone(&parent, true).Position(), Vec3(3, 4, 5));
}

TEST_F(TreeTest, AMoveToAnotherParentKeepsThePlaceInTheWorld) {
    SceneObject& left = SceneObject::Make("Left");
    left.SetTurn(90);
    left.SetScale(2);
    SceneObject& right = SceneObject::Make("Right");
    right.SetPosition({10, 0});
    right.SetScale({0.5f, 0.5f, 1});
    SceneObject& child = SceneObject::Make("Child", &left);
    child.SetLocalPosition({1, 0});
    // A copy, since the move changes what ToWorld gives. Turned by 90 degrees and doubled, the
    // local (1, 0) lies at (0, 2).
    const Placement before = child.ToWorld();
    EXPECT_NEAR(before.at.y, 2, 1e-5);

    child.SetParent(&right);
    const Placement& now = child.ToWorld();
    for (const auto [is, was] : {std::pair(now.xx, before.xx),
                                 {now.xy, before.xy},
                                 {now.yx, before.yx},
                                 {now.yy, before.yy},
                                 {now.at.x, before.at.x},
                                 {now.at.y, before.at.y}})
        EXPECT_NEAR(is, was, 1e-5);
    EXPECT_NEAR(child.Turn(), 90, 1e-4);
    // The world's scale of 2 below a parent of 0.5 needs a local scale of 4.
    EXPECT_NEAR(child.Scale().x, 4, 1e-5);
    // With false the local values stay, and the place in the world changes.
    child.SetParent(&left, false);
    EXPECT_NEAR(child.Scale().x, 4, 1e-5);
}

// A rectangle in a parent of three window shapes, as left, bottom, width and height from the lower left
// corner.
TEST_F(TreeTest, RectanglesFollowTheirAnchors) {
    // Without other words a rectangle hangs with its middle on the parent's middle: (1365 - 100) /
    // 2 = 632.5 and (768 - 50) / 2 = 359. At the top right, 60 to the left and 35 down, its left
    // edge is 1365 - 60 - 50 = 1255 and its bottom 768 - 35 - 25 = 708. Margins go left, top,
    // right, bottom: 10, 20, 30 and 40 leave 1325 x 708, with 40 below.
    const struct {
        const char* text;
        Rect wide, high, narrow;  // 1365 x 768, 1024 x 768, 1720 x 720
    } cases[] = {
        {R"({"size": [100, 50]})", {632.5, 359, 100, 50}, {462, 359, 100, 50}, {810, 335, 100, 50}},
        {R"({"size": [100, 50], "anchor": "top right", "at": [-60, -35]})",
         {1255, 708, 100, 50},
         {914, 708, 100, 50},
         {1610, 660, 100, 50}},
        {R"({"size": [100, 50], "anchor": "bottom left", "pivot": [0, 0], "at": [10, 20]})",
         {10, 20, 100, 50},
         {10, 20, 100, 50},
         {10, 20, 100, 50}},
        {R"({"anchor": "stretch"})", {0, 0, 1365, 768}, {0, 0, 1024, 768}, {0, 0, 1720, 720}},
        {R"({"margin": [10, 20, 30, 40]})", {10, 40, 1325, 708}, {10, 40, 984, 708}, {10, 40, 1680, 660}},
        {R"({"margin": 5, "pivot": [0, 1]})", {5, 5, 1355, 758}, {5, 5, 1014, 758}, {5, 5, 1710, 710}},
        {R"({"anchor": "stretch top", "size": [0, 80], "at": [0, -40]})",
         {0, 688, 1365, 80},
         {0, 688, 1024, 80},
         {0, 640, 1720, 80}},
        {R"({"anchor": [0.5, 0, 1, 1]})", {682.5, 0, 682.5, 768}, {512, 0, 512, 768}, {860, 0, 860, 720}},
    };
    SceneObject& window = SceneObject::Make("Window");
    UIRect& area = window.Add<UIRect>();
    for (const auto& one : cases) {
        files = {{"Rect", one.text}};
        // Each case uses the same name, and without this the text of the first one could be built
        // again.
        Templates::ClearCache();
        const UIRect& rect = *Templates::Create("Rect", &window)->Rectangle();
        const std::pair<Vec2, Rect> shapes[] = {
            {{1365, 768}, one.wide}, {{1024, 768}, one.high}, {{1720, 720}, one.narrow}};
        for (const auto& [size, expected] : shapes) {
            // The rectangle exists already, so it has to follow the new size and not just start
            // with it.
            area.SetSize(size);
            const Rect is = rect.WorldArea();
            // The world's zero is the middle of the window, and the table counts from the corner:
            // -50 + 682.5 = 632.5.
            const Rect inWindow{is.x + size.x / 2, is.y + size.y / 2, is.width, is.height};
            EXPECT_EQ(inWindow, expected) << one.text << " " << size.x << ": " << inWindow.x << " "
                                          << inWindow.y << " " << inWindow.width << " " << inWindow.height;
        }
    }
}

TEST_F(TreeTest, ARectangleCanBePlacedLikeAnyObject) {
    SceneObject& panel = SceneObject::Make("Panel");
    panel.Add<UIRect>().SetSize({400, 200});
    SceneObject& icon = SceneObject::Make("Icon", &panel);
    icon.SetLocalPosition({50, 60});
    UIRect& rect = icon.Add<UIRect>();
    // The offset of (50, 60) stays, but counts from the upper right corner now, which is (200,
    // 100) from the panel's middle.
    rect.SetAnchors({1, 1}, {1, 1});
    EXPECT_EQ(icon.LocalPosition(), Vec3(250, 160));  // It hangs on the corner now.
    icon.SetPosition({10, 20, 3});
    // 10 - 200 = -190 and 20 - 100 = -80. The wider panel below has its corner at 250, which takes
    // the icon to 250 - 190 = 60.
    EXPECT_EQ(rect.Anchored(), Vec2(-190, -80));
    EXPECT_EQ(icon.Position(), Vec3(10, 20, 3));
    panel.Rectangle()->SetSize({500, 200});
    EXPECT_EQ(icon.Position().x, 60);
}

}  // namespace
