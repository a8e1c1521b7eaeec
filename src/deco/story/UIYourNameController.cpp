/*
 * Lets the player type a name, saves it if it is new, and then tells the story that the window has
 * closed. The OK button, the close button and the back key all go through Close, so the scene that
 * asked for the name can go on whether or not one was given.
 */
#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/ui/InputField.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/UIWindow.h"
#include "util/StringUtils.h"

namespace {

auto& SavedName() { return StorageManager::Instance().GetStorage<StorageCommon>()->Name; }

// Asks for the player's name, which the story uses from then on. Whoever gives none stays the designer, in
// the words of his language.
class UIYourNameController : public UIWindowController {
    void PrivateAwake() override {
        m_NameInput_ = GetItem<InputField>("Root/InputFieldName");
        m_NameInput_->entered.Add(Bound(this, &UIYourNameController::OnOKClick));
        BindEvent("Root/Button", Bound(this, &UIYourNameController::OnOKClick));
        BindEvent("Root/ButtonClose", Bound(this, &UIYourNameController::Close));
    }

    void OnOpenWindow(const Args&) override {
        const std::string& saved = SavedName();
        m_NameInput_->Set(saved.empty() ? LocalizationManager::Instance().GetLocalizedString("&key.NAME")
                                        : saved);
        // Read back from the field, so that OnOKClick compares with what the field really held,
        // even if it changed the text.
        before_ = m_NameInput_->Text();
        m_NameInput_->Open(true);
        UIMainGroupController::AnimHide();
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_NAME_OPEN);
    }

    void OnCloseWindow(bool) override { UIMainGroupController::TryAnimShow(); }

    bool OnBack() override {
        Close();
        return true;
    }

    void OnOKClick() {
        // Spaces around the name don't count: "  Mia " is saved as "Mia". An empty field, or the
        // default text left as it was, saves nothing, so the default isn't mistaken for a chosen
        // name.
        if (const std::string name(StringUtils::Trimmed(m_NameInput_->Text()));
            !name.empty() && name != before_) {
            StorageManager::Instance().NotePlay();
            SavedName() = name;
            // The texts get the name under their key as well as the save.
            LocaleConfigManager::Instance().AddOrChangeKeyString("NAME", name);
        }
        Close();
    }

    void Close() {
        // The 0 has no meaning here, as the condition for CloseNameUI doesn't look at the
        // parameter.
        CloseWindowWithinUIMgr(
            true, [] { StorySubSystem::Instance().TriggerStory(StoryTriggerType::CloseNameUI, 0); });
    }

    Ref<InputField> m_NameInput_;
    std::string before_;
};
REGISTER_WINDOW(UIYourNameController);

}  // namespace
