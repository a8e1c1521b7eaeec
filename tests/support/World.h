#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>

#include "engine/objects/SceneObject.h"

// Writes down each of its hooks, with the name of its object, and does what a test wants done inside one.
class Recorder : public Component {
public:
    // "Lamp.Shown Lamp.Started"; reading it empties it.
    static std::string Said();
    static void Say(const std::string& word);
    // Writes it down, and does what a test wants done inside it.
    static void Tell(const std::string& words);
    // What happens inside a hook, by the words that it writes down: inside["Lamp.Shown"].
    static std::map<std::string, std::function<void()>> inside;

    std::string text;
    Ref<SceneObject> node;
    Ref<Recorder> other;
    std::vector<Ref<SceneObject>> nodes;
    FIELDS(Recorder, text, node, other, nodes)

    void Told(const std::string& words) { Note("Told(" + words + ")"); }
    void Asked() { Note("Asked"); }
    METHODS(Recorder, Told, Asked)

    void Created() override { Note("Created"); }
    void Shown() override { Note("Shown"); }
    void Started() override { Note("Started"); }
    void FixedStep() override { Note("FixedStep"); }
    void Frame() override { Note("Frame"); }
    void LateFrame() override { Note("LateFrame"); }
    void Hidden() override { Note("Hidden"); }
    void Destroyed() override { Note("Destroyed"); }

private:
    void Note(const std::string& hook);
};

// A test on an empty stage, with files of its own. An error line that it doesn't take with Errors fails it.
class WorldTest : public testing::Test {
protected:
    WorldTest();
    ~WorldTest() override;

    // An object with a recorder.
    static SceneObject& Record(std::string name, SceneObject* parent = nullptr);
    // The program's frames; no time passes unless it is given.
    static void Frame(double seconds = 0);
    // The error lines so far, one below the other; reading them empties them.
    std::string Errors();

    // Templates and settings that the test brings along, by path.
    std::map<std::string, std::string> templates;

private:
    std::string errors_;
};
