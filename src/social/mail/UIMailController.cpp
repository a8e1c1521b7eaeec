/*
 * Walks the player through the letters of the mailbox. Opening the window copies the list from
 * MailModel, and m_CurIndex_ moves through that copy until it runs past the end, which closes the
 * window. A tap on the claim button hands the current letter to ClaimMail; whichever of the two
 * callbacks comes, the window goes on to the next letter. Pictures from the web arrive in their
 * own time, and their letter is compared with the one on show before they are used.
 */
#include <fmt/format.h>

#include <string>
#include <vector>

#include "assets/ForeignPicture.h"
#include "assets/NetworkFileIOManager.h"
#include "config/localization/LocalizationManager.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "home/tables/RoomRewardMail.h"
#include "network/MirelBI.h"
#include "social/mail/MailModel.h"
#include "social/mail/ServerMail.h"
#include "storage/resources/ResData.h"
#include "ui/HomeWindow.h"
#include "ui/popups/UIUtils.h"
#include "ui/popups/WaitingHold.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

namespace {

// Both groups have children of the same names, so SetMailData can put either path in front of
// them.
constexpr const char* withPresent = "Root/MailItem/RightGroup";
constexpr const char* withoutPresent = "Root/MailItem/RightGroupNone";

// The letters that wait for the player, one postcard after the other. What comes with a letter is his as soon
// as he takes it; the card only shows it.
class UIMailController : public HomeWindow {
    static constexpr int mostPresents = 3;  // As many as the card has room for. The player gets all of them.

    void PrivateAwake() override {
        for (const std::string group : {withPresent, withoutPresent})
            BindWayOut(group + "/ButtonClaim", Bound(this, &UIMailController::OnClaimClicked));
    }

    void OnOpenWindow(const Args&) override {
        // The copy keeps its order and length while letters are claimed, so the index stays right
        // even as MailModel drops them.
        m_Mails_ = MailModel::Instance().MailList();
        m_CurIndex_ = 0;
        ShowLetter();
    }

    void OnClaimClicked() {
        if (m_CurIndex_ >= m_Mails_.size()) return CloseWindowWithinUIMgr(true);
        // The callbacks hold this pointer too: the letter lives until the answer has come, even if
        // MailModel has let go of it.
        const MailModel::Letter mail = m_Mails_[m_CurIndex_];
        // MailModel settles a room's letter within the ClaimMail call. The others wait for the
        // server, and waiting_ is held until goOn releases it on either outcome.
        const bool comesAtOnce = dynamic_cast<const RoomRewardMail*>(mail.get());
        if (!comesAtOnce) waiting_ = WaitingHold::Take();
        const auto goOn = [this] {
            waiting_.Release();
            NextMail();
        };
        const auto taken = [mail, goOn] {
            // A letter without presents is taken for its link, which opens after the claim has
            // succeeded.
            if (!mail->HasReward()) mail->Jump2Link();
            goOn();
        };
        // A refusal doesn't hold the player up: he sees the next letter, and this one isn't
        // offered again before the window opens anew.
        const auto refused = [mail, goOn] {
            DebugUtil::LogWarning("Mail {0} Claim Failed", mail->GetID());
            goOn();
        };
        MailModel::Instance().ClaimMail(mail, Bound(this, taken), Bound(this, refused));
    }

    void NextMail() {
        ++m_CurIndex_;
        ShowLetter();
    }

    // ---- A letter ----

    void ShowLetter() {
        // An empty mailbox ends here as well, straight from OnOpenWindow.
        if (m_CurIndex_ >= m_Mails_.size()) return CloseWindowWithinUIMgr(true);
        SetMailData(*m_Mails_[m_CurIndex_]);
        FetchPicture(m_Mails_[m_CurIndex_]);
        // The index counts from 0, the player from 1: the first of three letters reads "1 / 3".
        SetText("Root/TapButton/Text", fmt::format("{} / {}", m_CurIndex_ + 1, m_Mails_.size()));
        CommonUtils::SetVisible(GetItem("Root/TapButton"), m_Mails_.size() > 1);
        Start(Arrive());
    }

    // A quick second tap is not for the next letter, which the player hasn't seen yet.
    Routine Arrive() {
        // Lives in the routine's frame, so touches stay masked across the wait of 0.4 seconds.
        const TouchMaskHold quiet = TouchMaskHold::Take();
        if (auto* card = GetItem<Animator>("Root/MailItem")) card->Play("Arrive");
        co_await RealSeconds(0.4f);
    }

    void SetMailData(const MailData& mail) {
        const std::string button = mail.ButtonTextKey();
        const std::string group = mail.HasReward() ? withPresent : withoutPresent;
        for (const char* each : {withPresent, withoutPresent})
            CommonUtils::SetVisible(GetItem(each), group == each);
        SetText(group + "/Title", mail.GetTitle());
        SetText(group + "/Scroll View/Viewport/Content/Text", mail.GetContent());
        SetText(group + "/ButtonClaim/Text", LocalizationManager::Instance().GetLocalizedString(
                                                 button.empty() ? "&key.UI_button_claim_text" : button));
        if (mail.HasReward()) ShowPresents(mail);
        ShowPicture(mail);
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_MAIL_POP, mail.GetTitle());
    }

    void ShowPresents(const MailData& mail) {
        const std::vector<ResData> presents = mail.GetRewards();
        if (presents.size() > mostPresents) DebugUtil::LogError("Mail {0} reward more than 3", mail.GetID());
        // Goes through all three slots, since one may still be showing a present of the letter
        // before: with two presents, the third slot is hidden.
        for (std::size_t i = 0; i < mostPresents; ++i) {
            SceneObject* slot = GetItem(fmt::format("{}/RewardUI/RewardItem{}", withPresent, i + 1));
            CommonUtils::SetVisible(slot, i < presents.size());
            if (slot && i < presents.size()) SetRewardData(*slot, presents[i]);
        }
    }

    void SetRewardData(const SceneObject& slot, const ResData& present) {
        UIUtils::ShowPicture(GetItem<Image>("PropsIcon", &slot), present);
        SetText("PropsCount", present.NumString("×"), &slot);
    }

    // A person who writes from a room stands beside its picture. The host brings what the makers write.
    void ShowPicture(const MailData& mail) {
        const auto* fromRoom = dynamic_cast<const RoomRewardMail*>(&mail);
        if (auto* picture = GetItem<Image>("Root/MailItem/LeftGroup/IconBg/Image"))
            picture->sprite = fromRoom ? fromRoom->MailPic() : OwnPicture(mail);
        SceneObject* place = GetItem("Root/MailItem/LeftGroup/IconBg/PersonMask/Person");
        if (!place) return;
        // Clears away the person of the letter before, also when this one has no writer to put
        // there.
        place->DestroyChildren();
        const int writer = fromRoom ? fromRoom->People() : ConstDefine::HostNpcID;
        if (writer > 0)
            CommonUtils::CreateSpineNpcAt(*place, writer, fromRoom ? fromRoom->PeopleAni() : "happy", false);
    }

    // Of a letter that the makers have written.
    static std::string OwnPicture(const MailData& mail) {
        const auto* fromServer = dynamic_cast<const ServerMail*>(&mail);
        const bool isOnTheWeb = fromServer && !fromServer->MailImageUrl().empty();
        return isOnTheWeb ? "UIDecorationMainAtlas/ui_home_mail_icon_99"
                          : "UIDecorationMainAtlas/ui_home_mail_icon_01";
    }

    // A letter of the makers may have a picture on the web. It comes when it comes: perhaps too late.
    void FetchPicture(const MailModel::Letter& mail) {
        auto* picture = GetItem<Image>("Root/MailItem/LeftGroup/IconBg/Image");
        // Comes before the early return, or the web picture of the letter before would stay on a
        // card that has none of its own.
        if (picture) picture->SetTexture(nullptr);
        const auto* fromServer = dynamic_cast<const ServerMail*>(mail.get());
        if (!picture || !fromServer || fromServer->MailImageUrl().empty()) return;
        const auto show = [this, mail, picture](bool isHere, const NetworkFileIOManager::Data& file, int) {
            // If the player has gone on from the first letter to the second, a picture that
            // arrives for the first is dropped.
            const bool isRead = m_CurIndex_ < m_Mails_.size() && m_Mails_[m_CurIndex_] == mail;
            if (isHere && isRead) picture->SetTexture(ForeignPicture::Decode(*file));
        };
        NetworkFileIOManager::Instance().GetFileBytesWithUrl(fromServer->MailImageUrl(), Bound(this, show));
    }

    std::vector<MailModel::Letter> m_Mails_;
    std::size_t m_CurIndex_ = 0;
    WaitingHold waiting_;
};
REGISTER_WINDOW(UIMailController);

}  // namespace
