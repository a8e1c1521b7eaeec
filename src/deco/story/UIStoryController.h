#pragma once

#include <memory>
#include <optional>

#include "deco/story/StorySide.h"
#include "ui/HomeWindow.h"

// A scene of the story on a small stage: two people between dark bars, and what one of them says. A tap
// anywhere leads to the next line, Skip and the back key to the end. However the scene ends, it ends once.
class UIStoryController : public HomeWindow {
public:
    // False when nobody could see it.
    static bool StartStory(const StoryDataConfig& first);

    // ---- Spare: the game does without these ----

    // Lifts the scene that is being told above all windows, to where the guide stands.
    static void SwitchToGuideRootParent();

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    bool OnBack() override;

    void startStory(const StoryDataConfig& line);  // Each line of it begins so; StartStory opens the window.
    Routine Play(StoryNpcDataJson speaker, StoryDataConfig line, std::optional<StoryDataConfig> before);
    void tryNext();
    void skip();
    void exitStory();
    Routine Leave();

    StorySide& SideOf(const StoryDataConfig& line) { return line.position == 0 ? *left_ : *right_; }
    StorySide& OtherSide(const StoryDataConfig& line) { return line.position == 0 ? *right_ : *left_; }
    void ShowCovers(bool shown);

    std::unique_ptr<StorySide> left_, right_;
    std::optional<StoryDataConfig> _currentStoryConfig_;
    RoutineHandle moving_;     // While somebody comes or goes, taps mean nothing,
    double readableFrom_ = 0;  // nor so soon after a new line that nobody can have read it.
    bool isLeaving_ = false;
};
