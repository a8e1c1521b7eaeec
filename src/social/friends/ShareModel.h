#pragma once

#include <string>

#include "framework/Manager.h"

// What the player tells others about the game. A desktop has no list of others to share with: words and link
// lie on the clipboard, to be pasted into any message, pictures in a folder of his, and a notice says so.
class ShareModel : public Manager<ShareModel> {
public:
    // An invitation, with a link that tells the server who has invited.
    void SystemInvite() const;
    // The player's room as he sees it, without buttons.
    void ShareRoom() const;
    // Any picture, as the bytes of a JPEG file, with an invitation.
    void SharePicture(const std::string& jpeg, const std::string& words) const;

    // The address of a page of the game's server, in the player's language: "invite", "invite_code=42".
    std::string CombineUrl(const std::string& urlName, const std::string& suffixName) const;
    // The address of a picture that lies ready for a link: "invite", "share_invite_1".
    std::string CombineImageUrl(const std::string& urlName, const std::string& suffixName) const;

    // ---- Spare: the game does without these ----

    // These ask the messenger of the social network first, where there is one, and then the network itself.
    void MessagerInvite() const;
    void ShareAchievement(const std::string& achievementName) const;
    void ShareGalleryCard(int cardId) const;
    void ShareRestaurant(int index) const;
    // Gives the game's server a picture, and shares a link to a page of the server that shows it under this
    // name.
    void UploadImageAndShare(const std::string& jpeg, const std::string& linkUrlName,
                             const std::string& titleName, const std::string& words) const;

private:
    struct Message {
        std::string words, link, picture;
    };
    Message Invitation() const;
    static void Hand(const Message& message, const std::string& notice, const char* title = "");
    static std::string Keep(const std::string& jpeg);

    // ---- Spare: the game does without these ----

    void Share(const Message& message, const char* notice = "&key.UI_share_copied") const;
};
