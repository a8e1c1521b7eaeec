/*
 * Lets the player pick one tile effect of each type and saves the pick at once. A page's index
 * ties together its row in the table, its slide, its toggle and its list of entries. A toggle
 * leads to ShowNode, which builds the entries when the page is first shown and then draws the
 * preview. A tap on an entry goes through Choose, which writes to the storage before Mark and
 * ShowPreview read it back.
 */
#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/inventory/PageSlide.h"
#include "engine/ui/Image.h"
#include "home/formats/HomeTable.h"
#include "levelwindows/LevelWindow.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/board/M3GameManager.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

// An effect that can be chosen, or the choice of none.
class UITileEffectItem {
public:
    // Without an effect the entry shows IconNone and no picture. The effect is kept as a bare
    // pointer, so its row has to outlive the entry.
    UITileEffectItem(SceneObject& entry, const TileEffectDataJson* effect)
        : chose_go_(entry.Find("UIChose")), data_(effect) {
        CommonUtils::SetVisible(entry.Find("IconNone"), !effect);
        CommonUtils::SetVisible(entry.Find("Mask/Icon"), effect);
        if (effect) UIUtils::SetAtlasImage(entry.GetAt<Image>("Mask/Icon"), "UICommonAtlas", effect->icon);
    }

    const TileEffectDataJson* Data() const { return data_; }
    // None counts as 0, which is also what Choose then saves, so Mark finds the first entry by the
    // same comparison as the others.
    int Id() const { return data_ ? data_->id : 0; }
    void Select(bool on) const { CommonUtils::SetVisible(chose_go_.Get(), on); }

private:
    Ref<SceneObject> chose_go_;
    const TileEffectDataJson* data_;
};

// What the player's tiles leave behind when they fly, where he taps and where three vanish: a page for each,
// where he sees what he chooses. It leads back into the level.
class UIInventoryEffectController : public LevelWindow {
    struct Page {
        TileEffectType type;
        const char *item, *toggle;
        decltype(StorageInventory::CurTileTailEffect) StorageInventory::*inUse;
    };
    static constexpr std::array<Page, 3> pages{
        {{TileEffectType::TailEffect, "Root/RoomInformation/TailItem", "ToggleTail",
          &StorageInventory::CurTileTailEffect},
         {TileEffectType::ClickEffect, "Root/RoomInformation/TouchItem", "ToggleTouch",
          &StorageInventory::CurTileClickEffect},
         {TileEffectType::CrashEffect, "Root/RoomInformation/ElimateItem", "ToggleElimate",
          &StorageInventory::CurTileCrashEffect}}};

    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn", Bound(this, [this] { OnCloseClick(); }));
        for (int page = 0; page < int(pages.size()); ++page) {
            slide_.Add(GetItem(pages[page].item));
            BindValueChange(std::string("Root/ChoseButtonGroup/") + pages[page].toggle,
                            Bound(this, [this, page](bool isOn) {
                                // A toggle also reports being switched off, and that must not turn
                                // the page.
                                if (isOn) ShowNode(page);
                            }));
        }
    }

    void OnOpenWindow(const Args&) override {
        m_StartTailEffect_ = InventorySubSystem::Instance().CurTileTailEffectID();
        ShowNode(0);
    }

    void OnCloseWindow(bool) override {
        // Compares ids, so a player who tries another tail and goes back to the first leaves the
        // board alone. The other two effects aren't looked at here.
        if (m_StartTailEffect_ == InventorySubSystem::Instance().CurTileTailEffectID()) return;
        if (auto* board = M3GameManager::Instance()) board->RefreshTailEffect();
    }

    static StorageInventory& Saved() {
        return StorageManager::Instance().GetStorage<StorageMain>()->InventoryData;
    }

    void ShowNode(int page) {
        if (page == slide_.Seen()) return;
        // An empty list means that the page hasn't been built yet; once built it holds at least
        // the choice of none.
        if (items_[page].empty()) Build(page);
        slide_.Show(page);
        ShowPreview();
    }

    // The pattern itself becomes the choice of none, and stays the first.
    void Build(int page) {
        SceneObject* pattern = GetItem(std::string(pages[page].item) + "/Scroll View/Viewport/Content/Item");
        if (!pattern) return;
        std::vector<std::pair<SceneObject*, const TileEffectDataJson*>> entries{{pattern, nullptr}};
        for (const TileEffectDataJson* effect :
             InventorySubSystem::Instance().GetTileEffectsInBag(pages[page].type))
            entries.emplace_back(&pattern->Clone(pattern->Parent()), effect);
        // All copies are taken before this loop, while the pattern is still untouched by texts and
        // handlers.
        for (const auto& [entry, effect] : entries) {
            if (effect)
                SetText("Text", LocalizationManager::Instance().GetLocalizedString(effect->name), entry);
            // The size before the entry is added is the entry's own place: 0 for the pattern, 1
            // for the first effect. An index stays good when the vector grows and moves its items,
            // which a pointer wouldn't.
            BindEvent("", Bound(this, [this, page, place = items_[page].size()] { Choose(page, place); }),
                      entry);
            items_[page].emplace_back(*entry, effect);
        }
        Mark(page);
    }

    void Choose(int page, std::size_t place) {
        const int chosen = items_[page][place].Id();
        auto& inUse = Saved().*pages[page].inUse;
        if (inUse == chosen) return;
        StorageManager::Instance().NotePlay();
        inUse = chosen;
        Mark(page);
        ShowPreview();
    }

    void Mark(int page) {
        const int inUse = Saved().*pages[page].inUse;
        for (const UITileEffectItem& item : items_[page]) item.Select(item.Id() == inUse);
    }

    // ---- How it looks ----

    void ShowPreview() {
        // The routine is stopped first, so that it can't go on to switch the next effect off and
        // on out of step.
        m_EffectRoutine_.Stop();
        if (m_CurEffect_) m_CurEffect_->Destroy();
        const Page& page = pages[slide_.Seen()];
        const int inUse = Saved().*page.inUse;
        const auto& items = items_[slide_.Seen()];
        const auto chosen = std::ranges::find(items, inUse, &UITileEffectItem::Id);
        // Nothing is shown for the choice of none, nor for a saved id that has no entry on this
        // page.
        if (chosen == items.end() || !chosen->Data()) return;
        m_CurEffect_ = ResourcesManager::Instance().LoadTemplate(
            TileEffectDataJson::FullEffectPath(chosen->Data()->preview_res),
            GetItem(std::string(page.item) + "/PreviewGroup/Mask"));
        if (page.type != TileEffectType::TailEffect) m_EffectRoutine_ = Start(ShowIntervalEffect());
    }

    // A flash is over at once, so it comes again and again.
    Routine ShowIntervalEffect() {
        while (m_CurEffect_) {
            co_await Seconds(1.5f);
            // The effect may be destroyed during either wait, so it is looked at again before each
            // use.
            if (!m_CurEffect_) break;
            m_CurEffect_->SetActive(false);
            co_await NextFrame();
            if (m_CurEffect_) m_CurEffect_->SetActive(true);
        }
    }

    PageSlide slide_;
    std::array<std::vector<UITileEffectItem>, pages.size()> items_;
    Ref<SceneObject> m_CurEffect_;
    RoutineHandle m_EffectRoutine_;
    int m_StartTailEffect_ = 0;
};
REGISTER_WINDOW(UIInventoryEffectController);

}  // namespace
