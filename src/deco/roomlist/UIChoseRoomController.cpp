/*
 * Keeps one entry for each room in a list and shows the chosen one on a large card. OnOpenWindow
 * picks the entry, scrolls the list and starts the download watch; after that a tap leads to
 * Choose, which moves the selection, the cards and the progress bar together. Both cards are
 * filled for a slide, and ComeToRest then puts the chosen room on the second one. Travel, by a
 * card's button or by the guide, goes through GoToRoom, which leaves the journey to the closing of
 * the window.
 */
#include <algorithm>
#include <memory>

#include "deco/decorating/RoomProgressController.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/roomlist/UIRoomContentBig.h"
#include "engine/time/Animator.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/HomeWindow.h"
#include "ui/UIWindow.h"
#include "util/DebugUtil.h"

namespace {

constexpr int fittingRooms = 5;  // As many lie side by side in the list.

// All rooms of the home, to look at and to travel to. The card of the room that is chosen slides in from the
// side on which it lies in the list.
class UIChoseRoomController : public HomeWindow {
public:
    // What the guide taps in the player's place.
    void GuideGo(const std::string&) {
        const int room = m_CurSelRoom_ ? m_CurSelRoom_->RoomData().roomID : 0;
        if (RoomManager::Instance().IsRoomUnlocked(room)) return GoToRoom(room);
        DebugUtil::LogError("Guide to Unlocked Room {0}", room);
    }
    METHODS(UIChoseRoomController, GuideGo)

private:
    using Entry = UIRoomContentSmall;

    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn");
        m_RoomProgress_ = std::make_unique<RoomProgressController>(GetItem("Root/DecorationProgressSlider"));
        m_SwitchAnimator_ = GetItem<Animator>("Root/RoomInformation");
        const auto card = [this](const char* path) {
            return std::make_unique<UIRoomContentBig>(GetItem(path),
                                                      Bound(this, &UIChoseRoomController::GoToRoom),
                                                      Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
        };
        m_RoomC1_ = card("Root/RoomInformation/RomeItem1");
        m_RoomC2_ = card("Root/RoomInformation/RomeItem2");

        SceneObject* pattern = GetItem("Root/Scroll View/Viewport/Content/RoomChoseItem");
        if (!pattern) return;
        for (const RoomDataJson* room : HomeDataConfigManager::Instance().GetAllRoomData()) {
            // The entry's place in m_Rooms_, read before it is added. The handler looks the entry
            // up at the tap, as it doesn't exist yet here.
            const std::size_t number = m_Rooms_.size();
            m_Rooms_.push_back(
                std::make_unique<Entry>(pattern->Clone(pattern->Parent()), *room, HasNews(room->roomID),
                                        Bound(this, [this, number] { Choose(*m_Rooms_[number]); })));
        }
        pattern->SetActive(false);
    }

    // Opened with the room to look at; otherwise it is the one that the player is in, and the list begins
    // where something is new.
    void OnOpenWindow(const Args& objs) override {
        auto& rooms = RoomManager::Instance();
        const Room* current = rooms.CurrentInRoom();
        const int here = current ? current->Id() : 0, asked = objs.Get(0, here);
        Entry* shown = Find(asked);
        // A room that isn't in the list gives way to the current unlocked one; if that is missing
        // too, nothing is chosen and no watch is started.
        if (!shown) shown = Find(rooms.GetCurrentUnlockedRoomId());
        if (!shown) return;
        Choose(*shown);
        const auto news =
            std::ranges::find_if(m_Rooms_, [](const auto& one) { return HasNews(one->RoomData().roomID); });
        // News counts only when no other room was asked for: here 3 and asked 3 scroll to the
        // first entry with news, here 3 and asked 5 to room 5. The chosen room stays the same
        // either way.
        BringIntoView(asked == here && news != m_Rooms_.end() ? **news : *shown);
        if (const int there = shown->RoomData().roomID; there != here)
            GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::UnlockRoom, {here, there});
        Start(WatchDownloads());
    }

    // Whether its entry has a mark.
    static bool HasNews(int room) {
        return StorageManager::Instance().GetStorage<StorageMain>()->HomeData.NewRoomList.Contains(room);
    }

    Entry* Find(int room) const {
        const auto entry =
            std::ranges::find_if(m_Rooms_, [&](const auto& one) { return one->RoomData().roomID == room; });
        return entry == m_Rooms_.end() ? nullptr : entry->get();
    }

    // The list begins with the room before this one, and never with half of one.
    void BringIntoView(const Entry& entry) const {
        auto* list = GetItem<ScrollView>("Root/Scroll View");
        // With 12 rooms 7 places are hidden: the entry at index 6 gives first 5 and position 5/7,
        // index 0 is held at 0 and index 11 at 7, the far end. Five rooms or fewer leave before
        // the division.
        const int hidden = int(m_Rooms_.size()) - fittingRooms;
        if (!list || hidden <= 0) return;
        Layout::Refresh(*list->content);
        const auto place = std::ranges::find(m_Rooms_, &entry, &std::unique_ptr<Entry>::get);
        const int first = std::clamp(int(place - m_Rooms_.begin()) - 1, 0, hidden);
        list->SetNormalized({float(first) / float(hidden), 0});
    }

    void Choose(Entry& entry) {
        Entry* before = std::exchange(m_CurSelRoom_, &entry);
        if (before == &entry) return;
        if (before) {
            before->Select(false);
            Slide(*before, entry);
        } else {
            // The first choice has nothing to slide from and goes straight to the card seen at
            // rest.
            m_RoomC2_->SetData(entry);
        }
        entry.Select(true);
        const bool isOpen = entry.RoomState() == Entry::State::Unlock;
        m_RoomProgress_->Show(isOpen);
        if (Room* room = isOpen ? RoomManager::Instance().GetRoom(entry.RoomData().roomID) : nullptr)
            m_RoomProgress_->SetData(*room);
    }

    // Only the latest slide comes to its end.
    void Slide(const Entry& from, const Entry& to) {
        // The lower number is on the first card in both directions: from 3 to 5 and from 5 to 3
        // put 3 there and 5 on the second, and only the animation differs.
        const bool goesRight = to.RoomData().roomID > from.RoomData().roomID;
        m_RoomC1_->SetData(goesRight ? from : to);
        m_RoomC2_->SetData(goesRight ? to : from);
        sliding_.Stop();
        sliding_ = Start(ComeToRest(goesRight ? "SwitchToRight" : "SwitchToLeft"));
    }

    // The state is taken by value because the routine outlives the temporary string that Slide
    // passes.
    Routine ComeToRest(std::string state) {
        if (!m_SwitchAnimator_) co_return;
        m_SwitchAnimator_->Play(state);
        co_await EndOfFrame();
        co_await Seconds(m_SwitchAnimator_->Length());
        // After a slide to the left the second card still holds the room that was left, so it is
        // refilled before the cards go back to the centre.
        m_RoomC2_->SetData(*m_CurSelRoom_);
        m_SwitchAnimator_->Play("SwitchToCenter");
    }

    Routine WatchDownloads() {
        while (true) {
            m_RoomC1_->UpdateDownloadState();
            m_RoomC2_->UpdateDownloadState();
            co_await Seconds(1);
        }
    }

    void GoToRoom(int room) {
        CloseWindowWithinUIMgr(true,
                               [room] { ClientMgr::Instance().BeforeEnterWorld({.DestRoomID = room}); });
    }

    std::unique_ptr<UIRoomContentBig> m_RoomC1_, m_RoomC2_;  // The second one is seen at rest.
    std::vector<std::unique_ptr<Entry>> m_Rooms_;
    // Points into m_Rooms_ without owning; the entries sit behind unique_ptr, so they don't move
    // when the list grows.
    Entry* m_CurSelRoom_ = nullptr;
    std::unique_ptr<RoomProgressController> m_RoomProgress_;
    Ref<Animator> m_SwitchAnimator_;
    RoutineHandle sliding_;
};
REGISTER_WINDOW(UIChoseRoomController);

}  // namespace
