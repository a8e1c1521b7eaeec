#pragma once

#include <string>

#include "framework/Manager.h"

// What the player tells others about the game. A desktop has no list of messengers to share with: words and
// link lie on the clipboard, to be pasted into any message, pictures in a folder of his, and a notice says
// so.
class ShareModel : public Manager<ShareModel> {
public:
    // An invitation, with a link that tells the server who has invited.
    void SystemInvite() const;
    // Invites through the messenger of the social network, where it has one.
    void MessagerInvite() const;
    // The player's room as he sees it, without buttons.
    void ShareRoom() const;

    void ShareAchievement(const std::string& achievementName) const;
    void ShareGalleryCard(int cardId) const;
    void ShareRestaurant(int index) const;

    // The address of a page of the game's server, in the player's language: "invite", "invite_code=42".
    std::string CombineUrl(const std::string& urlName, const std::string& suffixName) const;

private:
    std::string InviteUrl() const;
    static void Hand(const std::string& words, const std::string& url, const std::string& notice,
                     const char* title = "");
    static std::string KeepPicture();
};
