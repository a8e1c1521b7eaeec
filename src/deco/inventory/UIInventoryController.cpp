/*
 * Shows what the player has collected in three windows. The main one has a page each for tiles,
 * letters and rooms: a tab leads to ShowNode, which fills the page, slides it in and, for tiles,
 * clears the saved marks of what is new. The lists are made by cloning a pattern entry that is
 * then hidden. A tap on a set or a letter opens one of the two smaller windows, which get just a
 * number and look up the row themselves.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/inventory/PageSlide.h"
#include "deco/inventory/UINewTilePreviewController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/formats/HomeTable.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/tables/RoomRewardMail.h"
#include "network/MirelBI.h"
#include "scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

constexpr const char* preview = "Home/UIInventoryPreview";

// Tiles that the player still has to win, as on the card of their set.
constexpr Colour pale{0.75f, 0.7f, 0.84f, 0.75f};

StorageInventory& Saved() { return StorageManager::Instance().GetStorage<StorageMain>()->InventoryData; }

// A set of tiles in the list: it fills up, and once it is complete the player can play with it.
class InventoryTile {
public:
    InventoryTile(SceneObject& entry, const TileDataJson& tiles) : go_(&entry), data_(tiles) {
        for (const char* icon : {"Mask/ImageIcon", "Mask/ImageIconDisabled"})
            UIUtils::SetAtlasImage(entry.GetAt<Image>(icon), "UIDecorationMainAtlas", tiles.picID);
        UIUtils::SetAtlasImage(entry.GetAt<Image>("Mask/ImageBg"), "UIDecorationMainAtlas",
                               tiles.backgroudID);
    }

    void Refresh() const {
        const auto& inventory = InventorySubSystem::Instance();
        const auto show = [this](const char* child, bool shown) {
            CommonUtils::SetVisible(go_->Find(child), shown);
        };
        // The row is passed, not its id, so that the tiles everybody begins with count as complete
        // without a saved one.
        const bool isInUse = inventory.IsTileInUse(&data_), isDone = inventory.IsTileDone(&data_);
        const bool isNewlyFull = Saved().FullTileList.Contains(data_.id);
        show("UIHint", isNewlyFull);
        // One mark at a time: IsNew is true for a set just completed too, and there the hint takes
        // precedence.
        show("TextNew", !isNewlyFull && IsNew());
        // Three states: a set in use shows its icon and the finish mark, another complete one its
        // icon and the button to use it, and one with 7 of 20 tiles the disabled icon, the bar at
        // 0.35 and the text.
        show("Mask/ImageIcon", isInUse || isDone);
        show("Mask/ImageIconDisabled", !isInUse && !isDone);
        show("Mask/UseButton", isDone && !isInUse);
        show("Mask/Slider/ImageFinish", isInUse);
        show("Mask/Slider/Fill Area", !isInUse && !isDone);
        show("Mask/Slider/TextCount", !isInUse && !isDone);
        if (auto* progress = go_->GetAt<Slider>("Mask/Slider"))
            progress->Set(inventory.GetTileProgress(data_.id));
        if (auto* count = go_->GetAt<LocalizeRichText>("Mask/Slider/TextCount"))
            count->SetText(inventory.GetTileProgressText(data_.id));
    }

    // Whether it has a mark, since the player has won something for it.
    bool IsNew() const {
        return Saved().NewTileList.Contains(data_.id) || Saved().FullTileList.Contains(data_.id);
    }
    const SceneObject& Entry() const { return *go_; }

private:
    Ref<SceneObject> go_;
    // Refers to the row in the tables, so those must stay loaded as long as the list.
    const TileDataJson& data_;
};

// What the player has collected besides money and furniture, one page for each kind: the sets of tiles, the
// letters that his rooms have sent him, and rooms that have stayed his after an event. Pages lie side by
// side, and the tabs slide from one to the other.
class UIInventoryController : public HomeWindow {
    enum class InventoryType { Tile = 1, Letter, Decor };
    struct Page {
        InventoryType type;
        const char *item, *toggle, *reported;
    };
    // The order counts: PrivateAwake adds the pages to slide_ in this order, and ShowNode takes a
    // page's place from it.
    static constexpr std::array<Page, 3> pages{
        {{InventoryType::Tile, "Root/RoomInformation/TileItem", "ToggleTile", "tile"},
         {InventoryType::Letter, "Root/RoomInformation/LetterItem", "ToggleLetter", "letter"},
         {InventoryType::Decor, "Root/RoomInformation/DecorItem", "ToggleDecor", "decor"}}};

    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn");
        for (const Page& page : pages) {
            slide_.Add(GetItem(page.item));
            // Being switched off is ignored, as the tab that goes on does the work. The handler
            // may keep a reference to the page because the array is static.
            BindValueChange(std::string("Root/ChoseButtonGroup/") + page.toggle,
                            Bound(this, [this, &page](bool isOn) {
                                if (isOn) ShowNode(page);
                            }));
        }
        // A player who was never at an event doesn't miss anything.
        CommonUtils::SetVisible(GetItem("Root/ChoseButtonGroup/ToggleDecor"),
                                !InventorySubSystem::Instance().GetGainedActivityRooms().empty());
    }

    void OnOpenWindow(const Args&) override { ShowNode(pages.front()); }

    void OnCloseWindow(bool) override { UIMainGroupController::UpdateNewState(); }

    void ShowNode(const Page& page) {
        // The distance from the start of the array is the place: 1 for letters. It holds only for
        // a Page out of `pages`, never for a copy.
        const int place = int(&page - pages.data());
        if (place == slide_.Seen()) return;
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BAG_OPEN, page.reported);
        // Building comes before the lists are cleared at the end, since the entries read their
        // marks from them. Cleared first, nothing would look new and the list wouldn't move to the
        // news.
        Build(page.type);
        slide_.Show(place);
        // The marks on the tab follow the same rule as those on a set: complete before new. They
        // stay while the tiles are seen and go with the next change of page, unless something new
        // has come by then.
        const bool isFull = Saved().FullTileList.Count() > 0;
        CommonUtils::SetVisible(GetItem("Root/ChoseButtonGroup/ToggleTile/UIHint"), isFull);
        CommonUtils::SetVisible(GetItem("Root/ChoseButtonGroup/ToggleTile/TextNew"),
                                !isFull && Saved().NewTileList.Count() > 0);
        if (page.type != InventoryType::Tile) return;
        Saved().NewTileList.Clear();
        Saved().FullTileList.Clear();
    }

    // ---- What lies on the pages ----

    void Build(InventoryType type) {
        // Letters and rooms are built once and then left alone. The tiles are built once too, but
        // refreshed on each visit, since their state can change.
        if (type == InventoryType::Letter) return BuildLetters();
        if (type == InventoryType::Decor) return BuildRooms();
        if (m_Tiles_.empty()) BuildTiles();
        RefreshTiles();
        BringNewsIntoView();
    }

    void BuildTiles() {
        SceneObject* pattern =
            GetItem("Root/RoomInformation/TileItem/Scroll View/Viewport/Content/TileOneItem1");
        if (!pattern) return;
        for (const TileDataJson& tiles : HomeDataConfigManager::Instance().GetAllTiles()) {
            SceneObject& entry = pattern->Clone(pattern->Parent());
            m_Tiles_.emplace_back(entry, tiles);
            BindEvent(
                "Mask/ImageBg",
                [id = tiles.id, &entry] {
                    CommonUtils::SetVisible(entry.Find("TextNew"), false);  // He has seen what is new.
                    UIManager::Instance().OpenWindow(preview, Args{id});
                },
                &entry);
            BindEvent("Mask/UseButton",
                      Bound(this,
                            [this, id = tiles.id] {
                                StorageManager::Instance().NotePlay();
                                InventorySubSystem::Instance().SetCurTile(id);
                                // All entries, not just this one: the set used before has to get
                                // its button back.
                                RefreshTiles();
                            }),
                      &entry);
        }
        // Hidden after the last clone, so that the entries are copied from an active pattern.
        pattern->SetActive(false);
    }

    void RefreshTiles() const {
        for (const InventoryTile& tiles : m_Tiles_) tiles.Refresh();
    }

    void BringNewsIntoView() const {
        const auto news = std::ranges::find_if(m_Tiles_, &InventoryTile::IsNew);
        auto* list = GetItem<ScrollView>("Root/RoomInformation/TileItem/Scroll View");
        if (news == m_Tiles_.end() || !list) return;
        // New entries may have no place yet, and the alignment needs their places.
        Layout::Refresh(*list->content);
        CommonUtils::HorizontallyAlign(*list, news->Entry(), 0.5f);
    }

    void BuildLetters() {
        // Sets the flag and tests its old value in one go, so the list is built on the first visit
        // only; a missing pattern isn't tried again.
        if (std::exchange(hasLetters_, true)) return;
        const auto letters = InventorySubSystem::Instance().GetAllLetters();
        DebugUtil::Log("Received {0} letter for inventory", letters.size());
        CommonUtils::SetVisible(GetItem("Root/RoomInformation/LetterItem/Hint"), letters.empty());
        SceneObject* pattern =
            GetItem("Root/RoomInformation/LetterItem/Scroll View/Viewport/Content/LetterOneItem1");
        if (!pattern) return;
        for (const RoomRewardJson* letter : letters) {
            SceneObject& entry = pattern->Clone(pattern->Parent());
            const RoomRewardMail mail(*letter);
            if (auto* picture = entry.GetAt<Image>("Mask/ImageBg")) picture->sprite = mail.MailPic();
            SetText("Mask/Title", mail.GetTitle(), &entry);
            // Just the letter's number goes along; UIInventoryLetterController finds the row again
            // by it.
            BindEvent(
                "Mask/Button",
                [id = letter->id] {
                    UIManager::Instance().OpenTovelingWindow(UINameConst::UIInventoryLetter,
                                                             UIWindowLayer::Tips, UIWindowType::PopupTip,
                                                             Args{id});
                },
                &entry);
        }
        pattern->SetActive(false);
    }

    void BuildRooms() {
        if (std::exchange(hasRooms_, true)) return;
        SceneObject* pattern =
            GetItem("Root/RoomInformation/DecorItem/Scroll View/Viewport/Content/DecorOneItem1");
        if (!pattern) return;
        for (const int room : InventorySubSystem::Instance().GetGainedActivityRooms()) {
            SceneObject& entry = pattern->Clone(pattern->Parent());
            UIUtils::SetAtlasImage(
                entry.GetAt<Image>("Mask/Image"), "UIRoomIconAtlas",
                fmt::format("ui_Thumbnail_{}", RoomManager::Instance().GetRoomResID(room)));
            BindEvent("Mask/ButtonEnter", Bound(this, [this, room] { GoToRoom(room); }), &entry);
            BindEvent("Mask/ButtonDownLoad", Bound(this, [this, room, to = Ref(&entry)] { Fetch(room, to); }),
                      &entry);
            ShowRoom(room, entry, false);
        }
        pattern->SetActive(false);
    }

    // A room's files may be missing on this device.
    static void ShowRoom(int room, const SceneObject& entry, bool isComing) {
        // One of the three is shown: the button to enter, the one to download, or the hint while
        // files are coming, whatever is here by then.
        const bool isHere = ResourceUpdateSubSystem::IsResReady4Room(room);
        CommonUtils::SetVisible(entry.Find("Mask/ButtonEnter"), isHere && !isComing);
        CommonUtils::SetVisible(entry.Find("Mask/ButtonDownLoad"), !isHere && !isComing);
        CommonUtils::SetVisible(entry.Find("Mask/HintDownLoading"), isComing);
    }

    void Fetch(int room, const Ref<SceneObject>& entry) {
        // The hint goes up before the request: if the answer came at once, the order turned round
        // would leave the hint standing.
        ShowRoom(room, *entry, true);
        ResourceUpdateSubSystem::Instance().Check4RoomRes(
            RoomManager::Instance().GetRoomResID(room),
            Bound(this, [room, entry](bool) { ShowRoom(room, *entry, false); }));
    }

    void GoToRoom(int room) {
        // The way into the room starts from the callback of closing and keeps only the number, so
        // it doesn't need this window any more.
        CloseWindowWithinUIMgr(true,
                               [room] { ClientMgr::Instance().BeforeEnterWorld({.DestRoomID = room}); });
    }

    PageSlide slide_;
    std::vector<InventoryTile> m_Tiles_;
    bool hasLetters_ = false, hasRooms_ = false;
};
REGISTER_WINDOW(UIInventoryController);

// Whether the wheel shows this set when the player next opens it.
bool IsOnTheWheel(int set) {
    auto& ads = AdSubSystem::Instance();
    ads.RefreshSpinJumpDepth();
    const SpinDataJson* wheel = ads.IsSpinOpen() ? ads.GetCurSpin() : nullptr;
    // Rewards are given as numbers of rows. Unknown ones are passed over, and so are resources,
    // even when their reward_id happens to equal the number of the set.
    return wheel && std::ranges::any_of(wheel->Rewards(), [set](int field) {
               const SpinRewardDataJson* row = AdDataConfigManager::Instance().GetSpinReward(field);
               return row && row->Own().type != SpinRewardType::Resource && row->reward_id == set;
           });
}

// What brings the tiles that a set still lacks, the quickest way first.
const char* WhereToFind(const TileDataJson& set) {
    constexpr int fromSeasons = 2, fromTheBeach = 3;
    // The first match wins: a set from a season that is on the wheel too gets the text for the
    // wheel, and a complete one gets the title alone. These are keys, which the caller translates.
    if (InventorySubSystem::Instance().IsTileDone(&set)) return "&key.UI_new_tiles_title";
    if (IsOnTheWheel(set.id)) return "&key.UI_tiles_missing_wheel";
    if (set.type == fromSeasons) return "&key.UI_tiles_missing_season";
    if (set.type == fromTheBeach) return "&key.UI_tiles_missing_beach";
    return "&key.UI_tiles_missing_chests";
}

// All faces of a set in the list, pale where the player still has to win them, and what brings those. A tap
// leads back there.
class UIInventoryPreviewController : public UINewTilePreviewController {
    void OnOpenWindow(const Args& objs) override {
        UINewTilePreviewController::OnOpenWindow(objs);
        const auto& inventory = InventorySubSystem::Instance();
        // Opened without a number, it shows the set in use.
        const TileDataJson* set =
            HomeDataConfigManager::Instance().GetTileGroupData(objs.Get(0, inventory.CurTileID()));
        const SceneObject* tiles = GetItem("Root/Tiles");
        if (!set || !tiles) return;
        int face = InventorySubSystem::TileIDStart - 1;  // Their pattern comes first.
        // The pattern is asked for as 100000, the child after it as 100001 and so on, which needs
        // the children to stand in the order of the tile numbers. For a set of type 0 nothing
        // turns pale.
        for (const auto& tile : tiles->Children())
            if (!inventory.HasTile(*set, face++)) tile->Get<Image>()->colour = pale;
        SetText("Where", LocalizationManager::Instance().GetLocalizedString(WhereToFind(*set)));
    }
    const char* WhereToWin() const override { return nullptr; }
};
REGISTER_WINDOW(UIInventoryPreviewController);

// A letter that the player has kept, to read it again. What came with it he has got long ago.
class UIInventoryLetterController : public UIWindowController {
    void PrivateAwake() override { BindWayOut("Root/MailItem/RightGroupNone/ButtonClaim"); }

    // Opened with the letter's number.
    void OnOpenWindow(const Args& objs) override {
        const int id = objs.Get(0, 0);
        // With 0 or an unknown number the window opens without being filled.
        if (const RoomRewardJson* letter =
                id ? HomeDataConfigManager::Instance().GetRoomNodeReward(id) : nullptr)
            SetData(RoomRewardMail(*letter));
    }

    void SetData(const RoomRewardMail& mail) {
        if (auto* picture = GetItem<Image>("Root/MailItem/LeftGroup/IconBg/Image"))
            picture->sprite = mail.MailPic();
        SetText("Root/MailItem/RightGroupNone/Title", mail.GetTitle());
        SetText("Root/MailItem/RightGroupNone/Scroll View/Viewport/Content/Text", mail.GetContent());
    }
};
REGISTER_WINDOW(UIInventoryLetterController);

}  // namespace
