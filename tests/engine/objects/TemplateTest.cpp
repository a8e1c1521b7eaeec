/*
 * Checks how JSON texts become trees of objects, how faulty ones are refused, and when scenes
 * replace each other. The texts stand in files. Templates::Create builds from them and logs what
 * it refuses, while CheckTemplates finds faults without the game, through callbacks for texts and
 * names. The scene tests run frames, since a load takes effect at the end of one.
 */
#include "engine/objects/Template.h"

#include <gmock/gmock.h>

#include "engine/objects/Scenes.h"
#include "engine/time/Animator.h"
#include "packer/TemplateCheck.h"
#include "support/World.h"

namespace {

using TemplateTest = WorldTest;

// Slots are the names under which a user of the part sets values inside it. "Text:Recorder.text"
// means node, component and field; without a node it is the part's root. A list fills several
// places at once, and "children" and "active" stand for the node itself. A bare value such as
// "plain" goes to the Recorder's text.
const char* const button = R"({
    "slots": {"text": "Text:Recorder.text", "own": "Recorder.text", "both": ["Recorder.text", "Text:Recorder"],
              "content": "Box:children", "shown": "Box:active"},
    "Recorder": "plain",
    "layer": "UI",
    "states": {"Appear": {"length": 1}, "Idle": {"length": 2}},
    "children": [
        {"name": "Text", "Recorder": {"text": "OK", "node": ""}},
        {"name": "Box", "active": false, "children": [{"name": "Icon", "at": [1, 2]}]}
    ]
})";

// A wrong path gives "none", so a check fails with a readable text instead of following a null
// pointer.
std::string TextAt(const SceneObject& root, std::string_view path) {
    const Recorder* recorder = root.GetAt<Recorder>(path);
    return recorder ? recorder->text : "none";
}

TEST_F(TemplateTest, WhatStandsInANodeIsLaidOverItsPart) {
    files["Parts/Button"] = button;
    // A part laid over a part: it fills a slot of the first, makes one state longer and adds
    // another.
    files["Parts/Green"] =
        R"({"use": "Parts/Button", "own": "green", "states": {"Idle": {"length": 3}, "Leave": {}}})";
    files["Window"] = R"({"children": [
        {"use": "Parts/Button"},
        {"use": "Parts/Green", "name": "Buy", "text": "Buy", "shown": true, "content": [{"name": "Coin"}],
         "change": {"Box/Icon": {"at": [5, 6, 7]}}, "Recorder": {"node": "Button/Text"}},
        {"name": "Both", "use": "Parts/Button", "both": "twice", "children": [{"name": "More"}]}
    ]})";
    const SceneObject& window = *Templates::Create("Window");
    EXPECT_EQ(window.name, "Window");
    // Without a name of its own, the node is called after the last piece of the part's path.
    EXPECT_EQ(TextAt(window, "Button"), "plain");
    EXPECT_EQ(TextAt(window, "Button/Text"), "OK");
    EXPECT_EQ(window.GetAt<Recorder>("Button/Text")->node, window.Find("Button"));
    EXPECT_EQ(TextAt(window, "Buy"), "green");
    EXPECT_EQ(TextAt(window, "Buy/Text"), "Buy");
    // A node named in the window's own text is sought from the window's root, not from the part's.
    EXPECT_EQ(window.GetAt<Recorder>("Buy")->node, window.Find("Button/Text"));
    // The window's change reaches a node deep inside the part and replaces [1, 2].
    EXPECT_EQ(window.Find("Buy/Box/Icon")->LocalPosition(), Vec3(5, 6, 7));
    EXPECT_TRUE(window.Find("Buy/Box/Coin")->IsActive());
    // The slots of "Buy" leave the other copy as the part has it.
    EXPECT_FALSE(window.Find("Button/Box")->IsActiveSelf());
    // One slot reaches both places, with the field written out and with the component alone.
    EXPECT_EQ(TextAt(window, "Both") + TextAt(window, "Both/Text"), "twicetwice");
    // Text and Box from the part, and More added to them: a list of children doesn't replace the
    // part's.
    EXPECT_EQ(window.Find("Both")->ChildCount(), 3u);
    const Animator& animator = *window.GetAt<Animator>("Buy");
    EXPECT_EQ(animator.Current(), "Appear");
    // States are merged by name: Appear, Idle and Leave.
    EXPECT_EQ(animator.states.size(), 3u);
    EXPECT_EQ(animator.Length("Idle"), 3);
    // The longer Idle belongs to the green part alone.
    EXPECT_EQ(window.GetAt<Animator>("Button")->Length("Idle"), 2);
    // The part's layer passes down to its children, but not up to the window.
    EXPECT_EQ(window.Find("Button/Box/Icon")->layer, window.Find("Button")->layer);
    EXPECT_EQ(window.layer, 0);
}

TEST_F(TemplateTest, AllComponentsExistBeforeTheFirstIsCreated) {
    files["Window"] = R"({"Recorder": {}, "children": [
        {"name": "A", "Recorder": {"enabled": false}}, {"name": "B", "Recorder": {}}]})";
    SceneObject& root = SceneObject::Make("Root");
    // Set before Create, because the hooks already run inside that call.
    Recorder::inside["Window.Created"] = [&] {
        EXPECT_EQ(root.GetAll<Recorder>().size(), 3u);
        EXPECT_TRUE(root.Child(0).IsActive());
    };
    Templates::Create("Window", &root);
    // The whole tree is created before anything is shown. A is switched off, so it is created but
    // not shown.
    EXPECT_EQ(Recorder::Said(), "Window.Created A.Created B.Created Window.Shown B.Shown");
}

// Each refusal, as the game logs it and as the packer says it: the game lacks nothing but the faulty value.
TEST_F(TemplateTest, NamesFileAndNodeOfWhatItRefuses) {
    // What the packer knows of components: the kind of value that each field takes.
    const std::string components = R"({"Recorder": {"fields": {
        "text": "text", "node": "node", "nodes": {"list": "node"}, "sprite": "sprite"}},
        "Animator": {"fields": {"states": {"map": {"record": {"length": "number"}}}}}})";
    // A fault names the file, then the node's path, then the place within the node; here T is both
    // file and root. Broken JSON has no nodes, so line and column stand instead: the last text has
    // 14 characters, and its end is missed at column 15.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"use": "Parts/None"})", "T: T: there is no part \"Parts/None\""},
        {R"({"use": "T"})", "T: it uses itself"},
        {R"({"children": [{"name": "A", "colour": 1}]})", "T: T/A: \"colour\" is not known here"},
        {R"({"children": [{"name": "A", "Recoder": {}}]})", "T: T/A: Recoder: there is no such component"},
        {R"({"Recorder": {"txt": "a"}})", "T: T: Recorder: txt: is not known here"},
        {R"({"Recorder": {"node": "A/B"}})", "T: T: Recorder: node: there is no node \"A/B\""},
        {R"({"Recorder": 5})", "T: T: Recorder: text: a text is expected"},
        {R"({"use": "Parts/Button", "change": {"Txt": {}}})", "T: T: change: there is no node \"Txt\""},
        {R"({"use": "Parts/Button", "change": {"Text": {"use": "T"}}})",
         "T: T/Text: use: only a new node can be a part's copy"},
        {R"({"slots": {"text": "Text:Label.text"}})", "T: T: slots.text: there is no node \"Text\""},
        {R"({"size": [1]})", "T: T: size: 2 numbers are expected"},
        {R"({"at": [1, "2"]})", "T: T: at: 2 or 3 numbers are expected"},
        {R"({"anchor": "middle"})", "T: T: anchor: \"middle\" is not known"},
        {R"({"active": 1})", "T: T: active: true or false is expected"},
        {R"({"children": {}})", "T: T: children: a list is expected"},
        {R"({"name": "A/B"})", "T: A/B: name: it can't hold \"/\""},
        {R"({"children": [)", "T: line 1, column 15: no valid JSON: unexpected end of input"},
    };
    files["Parts/Button"] = button;
    for (const auto& [text, fault] : cases) {
        files["T"] = text;
        // T holds another text in each round, and the cached one would answer for it.
        Templates::ClearCache();
        Templates::Create("T");
        const std::string logged = Errors();
        // One mistake may log several lines; the first has to name it.
        EXPECT_EQ(logged.substr(0, logged.find('\n')), fault);

        // A missing file gives no text rather than an empty one, so that the packer can tell that
        // a part doesn't exist.
        const auto source = [&](const std::string& path) -> std::optional<std::string> {
            return files.contains(path) ? std::optional(files[path]) : std::nullopt;
        };
        const auto faults = CheckTemplates({"T"}, source, components, [](auto, auto&) { return false; });
        // The next line reads the first fault, so an empty list has to end the test here.
        ASSERT_FALSE(faults.empty()) << text;
        EXPECT_EQ(faults[0].Text(), fault);
    }
}

// What only the packer knows to be wrong.
TEST_F(TemplateTest, ThePackerChecksSpritesAndMoves) {
    const std::string components = R"({
        "Label": {"fields": {"style": "style"}, "methods": ["Hide"]},
        "Image": {"fields": {"sprite": "sprite", "kind": {"one of": ["Plain", "Sliced"]}, "colour": "colour"}},
        "Animator": {"fields": {"states": {"map": {"record": {
            "length": "number", "events": {"list": {"record": {"call": "text"}}}, "moves": {"list": {"record": {"node": "text", "keys": {"list": {"numbers": 2}}}}}}}}}}
    })";
    // An empty expectation means that no fault may be found. Rows count from 1, so [1] is row 2 of
    // the keys. "Hide" passes though T has no Label: it is enough that a known component has such
    // a method.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Image": "UI/here"})", ""},
        {R"({"Image": "UI/gone"})", "T: T: Image: sprite: there is no sprite \"UI/gone\""},
        {R"({"Image": {"kind": "Cut"}})", "T: T: Image: kind: \"Cut\" is not one of [\"Plain\",\"Sliced\"]"},
        {R"({"Image": {"colour": "red"}})", "T: T: Image: colour: a colour like \"#FFF9EA\" is expected"},
        {R"({"states": {"Idle": {"moves": [{"keys": [[0, 1], [1]]}]}}})",
         "T: T: Animator: states.Idle.moves, row 1.keys, row 2: 2 numbers are expected"},
        {R"({"states": {"Idle": {"moves": [{"node": "Icon"}]}}})",
         "T: T: Animator: states.Idle: there is no node \"Icon\""},
        {R"({"Label": "Loud"})", "T: T: Label: style: there is no style \"Loud\""},
        {R"({"states": {"Idle": {"events": [{"call": "Hide"}]}}})", ""},
        {R"({"states": {"Idle": {"events": [{"call": "Hid"}]}}})",
         "T: T: Animator: states.Idle: nothing can be called \"Hid\""},
    };
    for (const auto& [text, expected] : cases) {
        // The same callback answers for sprites and styles. It knows just "UI/here", which is why
        // the style "Loud" is refused.
        const auto faults = CheckTemplates(
            {"T"}, [text = text](const std::string&) { return std::string(text); }, components,
            [](std::string_view, const std::string& name) { return name == "UI/here"; });
        EXPECT_EQ(faults.empty() ? "" : faults[0].Text(), expected);
    }
}

TEST_F(TemplateTest, ASceneLoadIsDoneWhenItsFrameEnds) {
    files["Scenes/Home"] = R"({"children": [{"name": "Sofa", "Recorder": {}}, {"name": "Lamp"}]})";
    Record("Old");
    SceneObject::Make("Kept").KeepAcrossScenes();
    Frame();
    Recorder::Said();
    // Load answers at once whether the scene exists, but the old one still gets its LateFrame. The
    // refused second load doesn't undo the first.
    Recorder::inside["Old.Frame"] = [] {
        EXPECT_TRUE(Scenes::Load("Home"));
        EXPECT_FALSE(Scenes::Load("Nowhere"));
    };
    Scenes::Loaded().Add([](const std::string& name) { Recorder::Say("loaded " + name); });
    Frame();
    // Loaded is told after the new objects are created and shown, but before they start.
    EXPECT_EQ(Recorder::Said(),
              "Old.Frame Old.LateFrame Old.Hidden Old.Destroyed Sofa.Created Sofa.Shown loaded Home");
    EXPECT_EQ(Scenes::Current(), "Home");
    // Kept, Sofa and Lamp: the scene adds no object of its own around its children.
    EXPECT_EQ(SceneObject::OnStage().size(), 3u);
    Frame();
    EXPECT_EQ(Recorder::Said(), "Sofa.Started Sofa.Frame Sofa.LateFrame");
    EXPECT_EQ(Errors(), "there is no scene Nowhere");
}

TEST_F(TemplateTest, ABackgroundLoadCanBeHeld) {
    files["Scenes/Home"] = R"({"children": [{"name": "Sofa"}]})";
    const auto load = Scenes::LoadInBackground("Home");
    // The load has to be held before the first frame, or it might finish.
    load->mayFinish = false;
    EXPECT_EQ(load->progress, 0);
    for (int i = 0; i < 5; ++i) Frame();
    // However many frames pass, a held load waits at 0.9 and puts nothing on the stage.
    EXPECT_EQ(load->progress, 0.9f);
    EXPECT_FALSE(load->isDone || SceneObject::FindActive("Sofa"));
    load->mayFinish = true;
    Frame();
    EXPECT_TRUE(load->isDone && SceneObject::FindActive("Sofa"));
    EXPECT_EQ(load->progress, 1);
    const auto missing = Scenes::LoadInBackground("Nowhere");
    // A failed load is done as well, so code that waits for isDone doesn't wait forever.
    EXPECT_TRUE(missing->isDone && missing->hasFailed);
    // The refusal is logged too, and is expected here.
    Forgive(testing::HasSubstr("there is no scene Nowhere"));
}

}  // namespace
