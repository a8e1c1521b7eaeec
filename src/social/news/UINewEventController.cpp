/*
 * Shows the announcements that are ready on the device, with a toggle as the tab of each. Opening
 * fills the tabs from NewEventModel and notes all of them as seen, whether or not the player turns
 * to them. Choosing a tab fills the shared picture, text and link, and a tap on the picture
 * follows that link. Closing stores the state of the other toggle, on or off, which decides
 * whether news may come up by itself again today.
 */
#include <string>
#include <vector>

#include "engine/system/Machine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "social/news/NewEventModel.h"
#include "ui/HomeWindow.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

// What the makers have to tell: a title for each, and the picture and words of the one that is chosen.
class UINewEventController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose");
        BindEvent("Root/MiddleGroup/Mask/Icon", Bound(this, &UINewEventController::OnClickImage));
        m_NotShowToggle_ = GetItem<Toggle>("Root/Toggle");
    }

    void OnOpenWindow(const Args&) override {
        SetData(NewEventModel::Instance().GetCurAnnouncements());
        NewEventModel::NoteSeen(m_Items_);
    }

    void OnCloseWindow(bool) override { NewEventModel::SetNotShowToday(m_NotShowToggle_->IsOn()); }

    void SetData(const std::vector<AnnouncementData>& data) {
        // Set before the tabs are made: their handlers look into m_Items_ by index.
        m_Items_ = data;
        SceneObject* first = GetItem("Root/ScrollViewToggleGroup/Viewport/Content/Toggle1");
        if (!first) return;
        CommonUtils::SetVisible(first, !data.empty());
        for (std::size_t i = 0; i < data.size(); ++i) {
            // The tab that the scene brings serves the first announcement; the others are clones
            // beside it.
            SceneObject& tab = i == 0 ? *first : first->Clone(first->Parent());
            SetText("TitleText", data[i].GetTitle(), &tab);
            const auto turned = [this, i](bool isOn) {
                if (isOn) OnSelItem(m_Items_[i]);
            };
            tab.Get<Toggle>()->changed.Add(Bound(this, turned));
        }
        // Comes after the loop, when the handlers are there to hear it: turning on the first tab
        // shows its announcement.
        if (!data.empty()) first->Get<Toggle>()->Set(true);
    }

    void OnSelItem(const AnnouncementData& data) {
        m_JumpUrl_ = data.jump_url;
        if (auto* picture = GetItem<Image>("Root/MiddleGroup/Mask/Icon")) {
            picture->SetTexture(data.img_tex);
            picture->Owner().SetActive(bool(data.img_tex));
            picture->Owner().Get<Button>()->interactable = NewEventModel::MayOpen(m_JumpUrl_);
        }
        SetText("Root/HintText/Viewport/Content/Text", data.GetContent());
    }

    void OnClickImage() {
        if (!NewEventModel::MayOpen(m_JumpUrl_)) return;
        DebugUtil::Log("Jump to {0}", m_JumpUrl_);
        Machine::OpenAddress(m_JumpUrl_);
    }

    Ref<Toggle> m_NotShowToggle_;
    std::vector<AnnouncementData> m_Items_;
    std::string m_JumpUrl_;  // Of the one that is shown.
};
REGISTER_WINDOW(UINewEventController);

}  // namespace
