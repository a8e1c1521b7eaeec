#pragma once

#include <string>
#include <vector>

#include "framework/Manager.h"
#include "social/news/AnnouncementData.h"

namespace QuorraKit::Network::API::Protocol {
class Announcement;
class SListAnnouncements;
}  // namespace QuorraKit::Network::API::Protocol

// The announcements of the makers. They are fetched with their pictures on each way through the loading
// screen, and shown from what lies on the device: nobody waits for them. Who has just begun to play sees
// none.
class NewEventModel : public Manager<NewEventModel> {
public:
    void GetUpdateInfo();

    // Those that have their pictures.
    std::vector<AnnouncementData> GetCurAnnouncements();
    // Whether there is anything to show when the player asks for it.
    bool HasCurAnnouncements();
    // Whether one of them is new to the player, and may come up by itself.
    bool HasNews();
    // The player has seen these.
    static void NoteSeen(const std::vector<AnnouncementData>& seen);

    static bool IsCanShow();
    static void SetNotShowToday(bool notshow);

    // Whether an announcement is for this player, now.
    static bool GetOpenState(const QuorraKit::Network::API::Protocol::Announcement& data);
    // Whether its link may be opened: not one that leads to another program in a store.
    static bool MayOpen(const std::string& link);

private:
    static std::vector<AnnouncementData> Kept();
    static void Keep(const std::vector<AnnouncementData>& kept);
    static void DeleteOldPictures(const std::vector<AnnouncementData>& kept);
    std::vector<AnnouncementData> Ready();
    void Take(const QuorraKit::Network::API::Protocol::SListAnnouncements& answer);
    void LoadImage(const AnnouncementData& data);
};
