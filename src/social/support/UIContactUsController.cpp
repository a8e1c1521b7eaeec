/*
 * Shows the talk with the support and sends what the player writes. Opening the window puts the
 * draft back into the field and fetches the messages, which become cells, replies and the player's
 * own with different looks. Sending goes through ContactUsModel, and its answer adds one cell
 * without fetching the list again. Loading and sending share one waiting hold, which their
 * callbacks release on success as on failure.
 */
#include <string>
#include <utility>

#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "engine/draw/Label.h"
#include "engine/system/Machine.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "network/MirelBI.h"
#include "social/support/ContactUsModel.h"
#include "social/support/SupportText.h"
#include "ui/HomeWindow.h"
#include "ui/RedPointCenter.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/WaitingHold.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"

namespace {

using Message = ContactUsModel::Message;

// The talk with the support: what both have written, and a field for what the player writes next. His words
// stay there until they have arrived.
class UIContactUsController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/UI/ButtonClose");
        BindEvent("Root/UI/SendButton", Bound(this, &UIContactUsController::OnClickSendButton));
        input_ = GetItem<InputField>("Root/UI/InputField");
        // The support reads letters of two bytes only.
        input_->accepts = [](char32_t letter) { return letter < 0x10000; };
        // The draft follows the field with each change, so closing the window loses nothing;
        // OnOpenWindow puts it back.
        input_->changed.Add(Bound(this, [](const std::string& text) { Model().Draft = text; }));
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_CONTACT_US);
    }

    void OnOpenWindow(const Args&) override {
        input_->Set(Model().Draft);
        input_->Open();
        ReloadUi();
    }

    static ContactUsModel& Model() { return ContactUsModel::Instance(); }

    // ---- What has been written ----

    void ReloadUi() {
        const auto answered = [this](const ContactUsModel::Messages& talk) {
            waiting_.Release();
            // The old cells go only when the new list is there, so that a failed fetch leaves on
            // the screen what was shown before.
            CommonUtils::DestroyAllChildren(*GetItem(content));  // Something may have been written meanwhile.
            for (const Message& message : talk.messages()) AddCell(message);
            Say(talk.messages().empty() ? "&key.UI_contactus_empty_text" : "");
            // Only a list that has arrived counts as read; after a failure the red dot stays.
            RedPointCenter::Instance().Set("menu.set.contact_us", 0);
            GotoScrollviewEnd();
        };
        const auto failed = [this] {
            waiting_.Release();
            // The hint stands in place of the talk, so it is shown only when there are no cells
            // that it would lie over.
            if (GetItem(content)->Children().empty()) Say("&key.UI_contactus_silent_text");
        };
        Say("");
        waiting_ = WaitingHold::Take(10);
        Model().GetMessageList(Bound(this, answered), Bound(this, failed));
    }

    // Something in place of the talk.
    void Say(const std::string& key) {
        SetText("Root/UI/Hint", key.empty() ? "" : LocalizationManager::Instance().GetLocalizedString(key));
    }

    void AddCell(const Message& message) {
        const bool isReply = message.message_type() == Message::REPLY;
        // Messages of other kinds are skipped before a cell is made for them.
        if (!isReply && message.message_type() != Message::COMPLAIN) return;
        const char* look = isReply ? "Prefabs/UI/Home/ContactUsItem1" : "Prefabs/UI/Home/ContactUsItem2";
        SceneObject* cell = ResourcesManager::Instance().LoadTemplate(look, GetItem(content));
        auto* text = GetItem<Label>("DiglogBox/UIBg/Text", cell);
        if (!text) return;
        // Only a reply holds markup, the links from SupportText. The player's own words are shown
        // as he typed them, so a tag that he writes stays text.
        text->isPlain = !isReply;
        SetText("DiglogBox/UIBg/Text",
                isReply ? SupportText::WithLinks(message.message()) : message.message(), cell);
        SetText("DiglogBox/UIBg/Time", TimeUtils::DateAndTime(std::int64_t(message.created_at())), cell);
        // RichText reports the taps on links, and only replies have links.
        if (isReply) text->Owner().GetOrAdd<RichText>().linkTapped.Add(Machine::OpenAddress);
    }

    void GotoScrollviewEnd() {
        auto* talk = GetItem<ScrollView>("Root/UI/Scroll View");
        if (!talk) return;
        // The layout is worked out first; otherwise the end would be measured without the cells
        // just added.
        Layout::Refresh(talk->Owner());
        // A scroll still under way would carry the view off again from the place set next.
        talk->Stop();
        talk->SetNormalized({0, 0});
    }

    // ---- What the player writes ----

    void OnClickSendButton() {
        if (input_->Text().empty()) return Tell("&key.UI_contactus_panel_input_popup_text");
        // Sets the flag and tests it in one step: a second tap while a message is on its way does
        // nothing. Both callbacks must clear it, or the button would stay dead.
        if (std::exchange(isSending_, true)) return;
        const auto sent = [this](const Message& message) {
            waiting_.Release();
            isSending_ = false;
            // The field is emptied only on success. After a failure the text is still there, and
            // another tap sends it unchanged, which the model takes for the same message.
            input_->Set("");
            // The hint that nothing has been written yet must go, now that a cell follows.
            Say("");
            AddCell(message);
            GotoScrollviewEnd();
        };
        const auto failed = [this] {
            waiting_.Release();
            isSending_ = false;
            Tell("&key.UI_contactus_panel_send_err_text");
        };
        waiting_ = WaitingHold::Take();
        Model().SenMyMessage(input_->Text(), Bound(this, sent), Bound(this, failed));
    }

    static void Tell(const char* key) {
        CommonUtils::OpenCommonConfirmWindow(
            {.DescString = LocalizationManager::Instance().GetLocalizedString(key)});
    }

    static constexpr const char* content = "Root/UI/Scroll View/Viewport/Content";

    Ref<InputField> input_;
    WaitingHold waiting_;
    bool isSending_ = false;
};
REGISTER_WINDOW(UIContactUsController);

}  // namespace
