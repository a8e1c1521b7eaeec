/*
 * Fills one row of a friends' list and reports taps on its button. InitUI finds the parts and
 * binds the button once; OnBindData then gives the row its friend and may do so again with
 * another. The tap handler reads the data kept last, so the two stay in step without binding anew.
 */
#include "social/friends/UIFriendItem.h"

#include <algorithm>
#include <any>

#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "social/friends/FriendHeadController.h"
#include "util/formats/Utf8.h"

namespace {

struct Words {
    const char *button, *line;
};

// Give and Send share a button text and differ in the line: one answers a friend's request, the
// other is the player's own idea.
Words WordsOf(FriendRow::Type type) {
    switch (type) {
        case FriendRow::Type::Give:
            return {"&key.UI_button_send", "&key.UI_friends_has_asked"};
        case FriendRow::Type::Take:
            return {"&key.UI_button_take", "&key.UI_friends_has_sent"};
        case FriendRow::Type::Send:
            return {"&key.UI_button_send", "&key.UI_friends_can_send"};
        case FriendRow::Type::Ask:
            return {"&key.UI_button_ask", "&key.UI_friends_can_ask"};
    }
    return {};
}

}  // namespace

std::string UIFriendItem::ShownName(const std::string& name) {
    constexpr int most = 20;  // Letters.
    if (name.empty()) return LocalizationManager::Instance().GetLocalizedString("&key.UI_friends_somebody");
    // Cleaned before it is counted, so that the limit applies to the text that is shown.
    const std::string harmless = LocaleConfigManager::Harmless(name);
    std::size_t end = 0;
    // Steps over whole UTF-8 characters, so the cut never splits one. The minimum of one byte
    // keeps the loop moving if a length comes back as zero. A name of 25 letters keeps 20 and gets
    // the dots; one of exactly 20 stays whole.
    for (int letters = 0; letters < most && end < harmless.size(); ++letters)
        end += std::max<std::size_t>(Utf8::CharacterLength(std::string_view(harmless).substr(end)), 1);
    return end < harmless.size() ? harmless.substr(0, end) + "…" : harmless;
}

void UIFriendItem::InitUI(UISceneObjectWrapper& go) {
    row_ = go.GetSceneObject();
    head_ = go.GetItem<FriendHeadController>("Image");
    // The context is looked up at the tap, not here. It has to hold exactly a Tapped, or the cast
    // throws.
    go.BindButton("Button", Bound(this, [this] { std::any_cast<Tapped>(context_)(data_); }));
}

void UIFriendItem::OnBindData(const FriendRow& row) {
    data_ = row;
    const Words words = WordsOf(row.type);
    const auto& texts = LocalizationManager::Instance();
    const auto show = [&](const char* label, const std::string& text) {
        // A layout without one of these labels just shows less.
        if (auto* words = row_->GetAt<LocalizeRichText>(label)) words->SetText(text);
    };
    show("Desc", ShownName(row.name));
    show("Line", texts.GetLocalizedString(words.line));
    show("Button/Text", texts.GetLocalizedString(words.button));
    if (head_) head_->Show(row.avatarUrl);
}
