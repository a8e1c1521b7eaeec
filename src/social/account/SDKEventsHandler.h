#pragma once

#include <string>

#include "engine/objects/Component.h"

class DownloadFileEvent;
class ProfileReplacedEvent;

// Tells the player what happens to his account and his device while he plays. Notices wait until he has
// attention for them. It stands in the first scene.
class SDKEventsHandler : public Component {
public:
    // Asks the player which progress is his, if there are two. Whether he is asked now.
    static bool Tell();

    void Created() override;
    void Frame() override;
    void Quitting() override;

private:
    void OnProfileReplaced(const ProfileReplacedEvent& event);
    void OnDownloadFile(const DownloadFileEvent& event);
    void NoteFullDisk();
    void Note(const std::string& words);

    bool isDiskFull_ = false;  // The player's progress can't be written.
    double nextLook_ = 0;
};
