#pragma once

#include <string>

#include "engine/objects/Component.h"

class DownloadFileEvent;
class ProfileReplacedEvent;

// Tells the player what happens to his account and his device while he plays. Nothing of it disturbs a level
// or the loading screen: questions and notices wait until he is at home or on the title. It stands in the
// first scene.
class SDKEventsHandler : public Component {
public:
    // The first thing that the home has for him. Whether there was something.
    static bool Tell();

    void Created() override;
    void Frame() override;
    void Quitting() override;

private:
    void OnProfileReplaced(const ProfileReplacedEvent& event);
    void OnDownloadFile(const DownloadFileEvent& event);
    void NoteFullDisk();
    void Note(const std::string& words);
    bool HasNews() const;
    void AskForProgress();
    void TellOfOtherDevice();
    void ShowNote();

    bool isElsewhere_ = false;  // The player has logged in on another device.
    std::string note_;          // What he still has to hear; the last word counts.
    bool isDiskFull_ = false;   // His progress can't be written.
    double nextLook_ = 0;
    inline static Ref<SDKEventsHandler> instance_;
};
