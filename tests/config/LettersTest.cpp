/*
 * Checks how labels show text in different languages, with fonts built by the packer as in the
 * game. The fixture puts the font files among the game's files and sets the language; Write places
 * a label of a given size and sets its words, and LineStarts reads from the places of the letters
 * where lines were broken. The tests then compare pictures, line starts and heights, and see
 * whether texts follow a change of language.
 */
#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/data/Json.h"
#include "engine/draw/DrawnStage.h"
#include "engine/draw/Label.h"
#include "packer/Fonts.h"

namespace {

// Labels with the game's own letters.
class LettersTest : public DrawnStage {
protected:
    LettersTest() {
        for (auto& [path, text] :
             packer::MakeFontFiles("content/fonts.json", {{"Plain", {}}, {"Loud", {.size = 60}}}))
            files[path] = text;
        // Styles made earlier would still hold other fonts. The destructor clears them again, so
        // that these don't reach later tests.
        TextStyle::ClearCache();
        Speak("de");
    }
    ~LettersTest() override { TextStyle::ClearCache(); }

    static void Speak(const std::string& locale) { LocalizationManager::Instance().SetCurrentLocale(locale); }

    Label& Write(const std::string& text, Vec2 room) {
        Label& label = Place("label", {0, 0, room.x, room.y}).Add<Label>();
        // With 0 long text is broken into lines. The test of a single phrase sets 20 instead, to
        // let it shrink.
        label.smallest = 0;
        label.Owner().Add<LocalizeRichText>().SetText(text);
        return label;
    }

    // The characters that begin a line, but for the first.
    static std::set<std::string> LineStarts(const Label& label) {
        // Walks through the text and the places side by side, so it needs one place for each
        // character, in the same order. In UTF-8 the bytes after the first of a character have 10
        // as their upper bits: for "返" `end` goes from 1 to 3.
        std::set<std::string> starts;
        const auto places = label.Characters();
        const auto isInside = [](char byte) { return (byte & 0xC0) == 0x80; };
        std::size_t at = 0;
        for (std::size_t i = 0; i < places.size(); ++i) {
            std::size_t end = at + 1;
            while (end < label.text.size() && isInside(label.text[end])) ++end;
            // y grows upwards, so a line begins where it falls by more than 1. The margin leaves
            // out small differences within a line.
            if (i > 0 && places[i].y < places[i - 1].y - 1) starts.insert(label.text.substr(at, end - at));
            at = end;
        }
        return starts;
    }
};

TEST_F(LettersTest, EachLanguageHasItsOwnShapes) {
    // A set, so two languages with the same picture would leave fewer than three.
    std::set<std::vector<std::uint8_t>> shapes;
    Label& label = Write("返", {90, 90});
    for (const char* locale : {"jp", "kr", "zht"}) {
        Speak(locale);
        label.Owner().Get<LocalizeRichText>()->SetText("返");
        label.Owner().Get<LocalizeRichText>()->SetLook("Loud");
        Draw();
        shapes.insert(picture.rgba);
    }
    EXPECT_EQ(shapes.size(), 3u);
}

TEST_F(LettersTest, LinesEndWhereReadersExpectIt) {
    Speak("kr");
    const std::string korean = "같은 타일 세 개가 모이면 사라지고 다시 자리가 생겨요";
    // Many widths, to make the lines break at different points. A character may begin a line only
    // if it follows a space somewhere in the text.
    for (float width = 110; width < 200; width += 10)
        for (const std::string& start : LineStarts(Write(korean, {width, 500})))
            EXPECT_NE(korean.find(" " + start), korean.npos) << start << " is no beginning of a word";
    Speak("jp");
    for (float width = 80; width < 200; width += 7)
        for (const std::string& start :
             LineStarts(Write("ここは、とても。しずか。です、ね。あした、また。", {width, 500})))
            EXPECT_TRUE(start != "。" && start != "、") << width;
    // The packer has marked where phrases end.
    const std::string marked = "新しい\u200Bお部屋が\u200B届きました。\u200B見に\u200B行きましょう！";
    // A start must follow a mark somewhere in the text. A break before 部 would fail, since お
    // stands before it.
    for (float width = 160; width < 400; width += 20)
        for (const std::string& start : LineStarts(Write(marked, {width, 500})))
            EXPECT_NE(marked.find("\u200B" + start), marked.npos) << start << " is no beginning of a phrase";
    Label& phrase = Write("クリスマス", {110, 500});
    phrase.smallest = 20;
    EXPECT_TRUE(LineStarts(phrase).empty()) << "it has no marks, and would rather shrink";
}

// Words on a button don't move when the language does.
TEST_F(LettersTest, AllLinesAreEquallyHigh) {
    // Measured in German, as the height that the Cyrillic and Japanese lines have to match.
    const float height = Write("Ag", {200, 100}).PreferredSize().y;
    for (const char* locale : {"ru", "jp"}) {
        Speak(locale);
        EXPECT_FLOAT_EQ(Write("Йとg", {200, 100}).PreferredSize().y, height);
    }
}

TEST_F(LettersTest, AKeyFollowsTheLanguageAndWordsStay) {
    for (const auto& [locale, text] : std::map<std::string, std::string>{{"de", "Ja"}, {"fr", "Oui"}})
        LocaleConfigManager::Instance().AddLocaleConfig(locale,
                                                        R"([{"Key": "yes", "Value": ")" + text + "\"}]");
    Label& answer = Place("answer", {0, 0, 100, 50}).Add<Label>();
    answer.text = "yes";
    // The label's text is there before this is added, so "yes" is taken as a key. Words given
    // through SetText, as for the name below, aren't looked up.
    answer.Owner().Add<LocalizeRichText>();
    Label& name = Write("<b> & %{yes}", {100, 50});
    EXPECT_EQ(answer.text, "Ja");

    canvas->SetActive(false);
    // The canvas is inactive, so the label keeps its German until it is active again and catches
    // up.
    Speak("fr");
    EXPECT_EQ(answer.text, "Ja");
    canvas->SetActive(true);
    EXPECT_EQ(answer.text, "Oui");
    EXPECT_EQ(answer.font.language, "fr");
    EXPECT_EQ(name.text, "<b> & %{yes}");
}

}  // namespace
