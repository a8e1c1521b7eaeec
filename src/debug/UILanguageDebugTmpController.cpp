/*
 * Lists the texts whose keys contain "Story_" or "Mail_", each behind its key, in the locale that
 * is current when the window awakes. Read fills the pages once, and Show puts one of them into the
 * window. Read has to come first: it leaves at least one page, if only with a note that there is
 * no data, so that Show(0) finds something.
 */
#include <fmt/format.h>

#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "ui/UIWindow.h"

namespace {

// Shows translators the stories and mails of the current language, a hundred texts a page.
class UILanguageDebugTmpController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose");
        BindEvent("Root/ButtonPrevious", Bound(this, [this] { Show(page_ - 1); }));
        BindEvent("Root/ButtonNext", Bound(this, [this] { Show(page_ + 1); }));
        Read();
        Show(0);
    }

    void Read() {
        const auto& texts = LocalizationManager::Instance();
        const std::string& locale = texts.GetCurrentLocale();
        const LocaleTexts& all = LocaleConfigManager::Instance().GetAllByLocale(locale);
        int lines = 0;
        for (const auto& [key, text] : all) {
            if (key.find("Story_") == key.npos && key.find("Mail_") == key.npos) continue;
            // Only texts that passed the filter are counted. A page begins at 0, 100, 200 and so
            // on, so 250 texts make three pages, the last with 50. The first text makes the first
            // page, which back() needs.
            if (lines++ % linesAPage == 0) pages_.emplace_back();
            pages_.back() += fmt::format("{} ----> {}\n", key, texts.GetLocalizedString(key));
        }
        if (pages_.empty()) pages_.push_back("No Data for " + locale);
    }

    void Show(int page) {
        // Before the first page and after the last one a button does nothing, and page_ stays as
        // it is. Pages count from 0, in the window too.
        if (page < 0 || page >= int(pages_.size())) return;
        page_ = page;
        SetText("Root/Scroll View/Viewport/Content/Text", pages_[std::size_t(page)]);
        SetText("Root/PageText", std::to_string(page));
    }

    static constexpr int linesAPage = 100;
    std::vector<std::string> pages_;
    int page_ = 0;
};
REGISTER_WINDOW(UILanguageDebugTmpController);

}  // namespace
