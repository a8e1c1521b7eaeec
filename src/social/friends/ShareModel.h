#pragma once

#include <string>

#include "framework/Manager.h"

// What the player tells others about the game. A desktop has no list of messengers to share with: the words
// lie on the clipboard, to be pasted into any message.
class ShareModel : public Manager<ShareModel> {
public:
    // An invitation, with a link that tells the server who has invited.
    void SystemInvite() const;

    // The address of a page of the game's server, in the player's language: "invite", "invite_code=42".
    std::string CombineUrl(const std::string& urlName, const std::string& suffixName) const;
};
