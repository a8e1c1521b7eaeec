/*
 * Builds a small stage and three windows from templates in memory, so that tests can follow how
 * windows open, cover each other and close. The window classes report their hooks to Recorder
 * under their object's name, and Seen and Tap look at the stage and touch it as a player would.
 * The templates have to be in place before the scene's nodes are created.
 */
#include "support/Windows.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Template.h"
#include "engine/ui/Touch.h"
#include "support/Saves.h"
#include "ui/UIRoot.h"

namespace {

constexpr float frame = 1 / 60.0f;

// The other two windows inherit all of this; their reports differ by the name of the object alone,
// as in "B.Opened".
class AController : public UIWindow {
    void PrivateAwake() override {
        Say("Awake");
        // The word "closed" comes from the callback of the closing and has no window's name before
        // it, unlike the hooks.
        BindEvent("Button", [this] { CloseWindowWithinUIMgr(true, [] { Recorder::Say("closed"); }); });
    }
    void OnOpenWindow(const Args&) override { Say("Opened"); }
    void OnAppearAnimFinished() override { Say("Appeared"); }
    void OnReloadWindow() override { Say("Reloaded"); }
    void OnCloseWindow(bool destroy) override { Say(destroy ? "Closed" : "Hidden"); }

    void Say(const std::string& hook) { Recorder::Tell(Owner().name + "." + hook); }
};
class BController : public AController {};
class QuickController : public AController {};
REGISTER_WINDOW(AController);
REGISTER_WINDOW(BController);
REGISTER_WINDOW(QuickController);

// The states go between the braces as they are: an empty text gives a window without animations.
// The button stretches over the whole window, so a tap in the middle meets it.
std::string Template(const std::string& states) {
    return R"({"anchor": "stretch", "states": {)" + states + R"(}, "children": [
        {"name": "Button", "anchor": "stretch", "Image": {}, "Button": {}}]})";
}

}  // namespace

WindowsTest::WindowsTest() {
    // Tap relies on this size: its point, 500 by 250, is the middle of 1000 by 500.
    Renderer::Choose(Renderer::Target::Nothing, 1000, 500);
    ProvideKey();
    const std::string slow = R"("UIAppear": {"length": 0.2}, "UIDisappear": {"length": 0.2})";
    files["Prefabs/UI/A"] = Template(slow);
    files["Prefabs/UI/B"] = Template(slow);
    files["Prefabs/UI/Quick"] = Template("");
    files["Loading/Common/UITouchMask"] = R"({"anchor": "stretch", "children": [
        {"name": "Mask", "anchor": "stretch", "Image": {"colour": "#00000000"}, "Button": {"sinksBy": 0}}]})";
    files["Scenes/Stage"] = R"({"children": [
        {"name": "UIRoot", "UIRoot": {"mRoot": "UIRoot/UI/Windows"}, "children": [
            {"name": "Camera", "Camera": {}},
            {"name": "UI", "Canvas": {}, "children": [{"name": "Windows", "anchor": "stretch", "children": [
                {"name": "Below"}, {"name": "UIEffect"}]}]}
        ]}
    ]})";
    Templates::CreateNodes("Scenes/Stage");
}

std::string WindowsTest::Seen() {
    std::string seen;
    const auto& children = UIRoot::Instance().mRoot->Children();
    // Leaves out the last child, which on this stage is "UIEffect" and no window. Adding to i, not
    // subtracting from the size, keeps an empty list from wrapping around.
    for (std::size_t i = UIRoot::Instance().FirstWindow(); i + 1 < children.size(); ++i)
        if (children[i]->IsActive()) seen += (seen.empty() ? "" : " ") + children[i]->name;
    return seen;
}

void WindowsTest::Tap() {
    Touch::Press(0, {500, 250});
    // Press and release get a frame each, so that the game sees the finger down before it is up.
    Frame(frame);
    Touch::Release(0);
    Frame(frame);
}
