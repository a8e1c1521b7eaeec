#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <mutex>
#include <source_location>
#include <string>
#include <vector>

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

// A test on an empty stage. An error line that it neither reads with Errors nor forgives fails it.
class WorldTest : public testing::Test {
public:
    // Files that the test brings along, by path: "Configs/Home/globaldata". They come before the game's own.
    using Files = std::map<std::string, std::string>;
    static inline Files files;
    // Lets the game find them. Only a test that is no WorldTest has to ask for it.
    static void ServeFiles();

protected:
    WorldTest();
    ~WorldTest() override;

    // An object with a recorder.
    static SceneObject& Record(std::string name, SceneObject* parent = nullptr);

    // One of the program's frames; no time passes unless it is given.
    static void Frame(double seconds = 0);
    // So much game time, in frames of 1/60 s. They wait for disk, threads and web servers, as in a run
    // without a window, so a busy machine changes nothing.
    static void Play(double seconds);
    // Plays on until it holds; false when it doesn't within so many seconds of game time.
    static bool Comes(const std::function<bool()>& moment, double seconds = 10);
    // Plays on until no request is under way, and no answer has led to another one.
    static void Settles();
    // Those frames take as long as they say. For whoever hears from others: the desktop, or an open line.
    static inline bool takesItsTime = false;

    // The error lines so far, one below the other; reading them empties them.
    std::string Errors();
    // Takes away the error lines that match. There has to be one: what never comes needs no forgiveness.
    void Forgive(const testing::Matcher<std::string>& line,
                 std::source_location place = std::source_location::current());
    // All lines that were logged so far, the errors as well; reading them empties them, and forgives nothing.
    std::vector<std::string> Lines();

private:
    std::mutex mutex_;  // Threads have something to say, too.
    std::vector<std::string> errors_, lines_;
};
