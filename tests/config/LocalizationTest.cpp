/*
 * Checks how texts are found, filled in and shown in each language. A test puts rows into
 * `loading` and `words` or whole files into `files`, and Load writes them out for all supported
 * languages and has LocaleConfigManager read them. LocalizationManager then answers by key, with
 * added texts over the tables and the loading texts beneath them. Further tests look at
 * LocalizeRichText on a label, at the units of time and at how the language is chosen from the
 * save or the device. Errors is used throughout to see what was reported since it was last read.
 */
#include "config/localization/LocalizationManager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>

#include "config/localization/LanguageModel.h"
#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/localization/ReplaceLocalConfigManager.h"
#include "config/localization/formats/LocaleTable.h"
#include "config/localization/spare/AddedI18nConfig.h"
#include "engine/data/Json.h"
#include "engine/draw/Label.h"
#include "storage/records/StorageCommon.h"
#include "support/Saves.h"
#include "util/TimeUtils.h"
#include "util/spare/CollectionExtensions.h"

namespace {

// Words in a table of each kind, the same in all languages unless a test says something else.
class LocalizationTest : public SaveTest {
protected:
    LocalizationTest() {
        Start();
        // The loading screen asks for these tips, and their lack would be reported as an error.
        for (int i = 1; i <= 12; ++i) loading.push_back({fmt::format("UI_tips_text{}", i), "tip"});
    }

    static LocalizationManager& Texts() { return LocalizationManager::Instance(); }
    // What a test has among its files comes first.
    void Load() {
        for (const std::string language : supportedLocales) {
            // insert leaves a file that is already there, which is how a test's own file for one
            // language survives.
            files.insert({"Export/Configs/LocaleConfig/locale_loading_" + language, Json::Write(loading)});
            for (const char* kind : {"", "story_"})
                files.insert({"Configs/LocaleConfig/locale_" + (kind + language), Json::Write(words)});
        }
        LocaleConfigManager::Instance().LoadBakLocale();
        LocaleConfigManager::Instance().InitConfigs();
    }
    static std::string Get(const std::string& key) { return Texts().GetLocalizedString(key); }

    LocaleRows loading, words;
};

TEST_F(LocalizationTest, FindsWords) {
    // "both" and "empty" stand in the main table as well and must be hidden by it, even where its
    // text is empty.
    loading.insert(loading.end(), {{"low", "low"}, {"both", "hidden"}, {"empty", "hidden"}});
    words = {{"both", "high"},
             {"both", "higher"},
             {"empty", ""},
             {"lines", R"(a\nb)"},
             {"refers", "%{low} + %{lost} %{both}%"},
             {"replaced", "old"},
             {"circle", "(%{circle})"}};
    Load();
    ReplaceLocalConfigManager::Instance().AddedI18nConfigs({{.Key = "replaced", .En = "new", .De = "neu"}});
    Forgive(testing::HasSubstr("this new text is wrong"));
    // The prefix "&key." and blanks around a key are dropped. In "refers" an unknown key is
    // replaced by its name, and the lone % stays. "circle" refers to itself, so it is filled in a
    // limited number of times and the rest is left as it stands.
    const struct {
        const char* key;
        const char* text;
    } cases[] = {
        {"low", "low"},
        {"both", "higher"},
        {"&key.both", "higher"},
        {" &key.both\t", "higher"},
        {"empty", ""},
        {"lines", "a\nb"},
        {"replaced", "new"},
        {"", ""},
        {"  ", ""},
        {"&key", ""},
        {"refers", "low + lost higher%"},
        {"circle", "(((((((((%{circle})))))))))"},
    };
    for (const auto& [key, text] : cases) EXPECT_EQ(Get(key), text) << key;
    EXPECT_EQ(Texts().GetLocalizedString("replaced", "de"), "neu");
    // A language that has no text here gets the English one. "key" is among them to show that the
    // field Key isn't taken for a language.
    const AddedI18nConfig added{.Key = "Key", .En = "en", .Zht = "zht"};
    for (const auto& [locale, text] :
         std::map<std::string, std::string>{{"zht", "zht"}, {"key", "en"}, {"xx", "en"}, {"", "en"}})
        EXPECT_EQ(added.GetI18nString(locale), text) << locale;
    // Nothing so far counts as an error, not even the unknown key inside "refers". An unknown key
    // that is asked for with "&key." does, as the next lines show.
    EXPECT_EQ(Errors(), "");

    EXPECT_EQ(Get("&key.lost"), "lost");
    EXPECT_EQ(Errors(), "GetLocalString error, key = &key.lost, locale = en");
    std::string text;
    EXPECT_FALSE(Texts().TryGetLocalizedString("lost", text));
    EXPECT_EQ(text, "lost");
}

// Values go in one after another, for %s and %S alike. Places without a value stay, and values
// without a place are dropped. %%s is no place and uses up no value, while an empty value does use
// up its place.
TEST_F(LocalizationTest, FillsInValues) {
    const struct {
        const char* text;
        std::vector<std::string> values;
        const char* filled;
    } cases[] = {
        {"a%sb%sc", {"1"}, "a1b%sc"},
        {"a%sb", {"1", "2"}, "a1b"},
        {"%S!", {"x"}, "x!"},
        {"100%", {"x"}, "100%"},
        {"%%s %s", {"x"}, "%%s x"},
        {"%s%s", {"", "x"}, "x"},
        {"", {"x"}, ""},
        {"%s", {}, "%s"},
    };
    for (const auto& [text, values, filled] : cases)
        EXPECT_EQ(LocalizationManager::Format(text, values), filled);
}

TEST_F(LocalizationTest, FillsInNumberedValues) {
    const struct {
        const char* text;
        std::vector<std::string> values;
        const char* filled;
    } cases[] = {{"{1} of {0}, {1}", {"5", "2"}, "2 of 5, 2"},
                 {"{0}", {"{1}"}, "{1}"},
                 {"100%", {"x"}, "100%"},
                 {"", {}, ""}};
    for (const auto& [text, values, filled] : cases)
        EXPECT_EQ(LocalizationManager::FormatIndexed(text, values), filled);
    EXPECT_EQ(Errors(), "");
    // A number without a value, an open brace and a place without a number: the text comes back
    // unchanged, and the report begins with that text.
    for (const char* slip : {"{1} coins", "{0 coins", "{coins}"}) {
        EXPECT_EQ(LocalizationManager::FormatIndexed(slip, {"5"}), slip);
        Forgive(testing::StartsWith(slip));
    }
}

TEST_F(LocalizationTest, WordsFadeInAndOut) {
    words = {{"hello", "Hello"}};
    Load();
    Label& label = SceneObject::Make("Sign").Add<Label>();
    label.text = "hello";
    label.colour = {1, 0.5f, 0, 0.25f};
    auto& sign = label.Owner().Add<LocalizeRichText>();
    EXPECT_EQ(sign.GetTerm() + " " + sign.GetText(), "hello Hello");
    // Only the alpha changes, from 0.25 to 1 and then to 0. The fade below starts from that 0.
    sign.ShowAlpha();
    EXPECT_EQ(sign.GetColor(), (Colour{1, 0.5f, 0, 1}));
    sign.HideAlpha();
    EXPECT_EQ(sign.GetColor(), (Colour{1, 0.5f, 0, 0}));

    int ends = 0;
    const auto fade = [&](float alpha, float seconds) { sign.DoFade(alpha, seconds, [&] { ++ends; }); };
    fade(1, 1);
    // A frame is a thirtieth of a second, so at step 15 the alpha is 0.5. At step 30 it is 1 but
    // the end hasn't been called yet: that takes one more frame.
    for (int step = 0; step <= 30; ++step) {
        EXPECT_NEAR(label.colour.a, float(step) / 30, 1e-5f);
        EXPECT_EQ(ends, 0);
        Frame();
    }
    EXPECT_EQ(ends, 1);
    fade(0, 0.01f);
    EXPECT_EQ(label.colour.a, 0) << "too short for a step between";
    fade(1, -1);
    // Two fades have begun since the count was 1 and no frame has passed, so just one of them has
    // called back.
    EXPECT_EQ(ends, 2) << "no time at all";
}

TEST_F(LocalizationTest, AnObjectWithoutALabelIsNamed) {
    auto& lost = SceneObject::Make("Lost").Add<LocalizeRichText>();
    // The second line has no name, since no text has been set yet. Reading the errors empties
    // them, so the check further down lists only later ones.
    EXPECT_EQ(Errors(),
              "### LocalizeRichText Component error: Lost ###\n"
              "### LocalizeRichText Component error:  ###");
    lost.SetText("Hello");
    lost.SetColor({0, 0, 0, 1});
    EXPECT_EQ(lost.GetText(), "");
    // Without a label the colour is white, not the one that was just set.
    EXPECT_EQ(lost.GetColor(), (Colour{1, 1, 1, 1}));
    EXPECT_EQ(Errors(),
              "### LocalizeRichText Component error: Hello ###\n"
              "### LocalizeRichText Component error: Lost ###\n"
              "### LocalizeRichText Component error: Lost ###");
}

// A player may call herself whatever she likes.
TEST_F(LocalizationTest, ANameMeansNothingButItself) {
    words = {{"NAME", "friend"}, {"hello", "%{NAME}: %s coins"}, {"secret", "found"}};
    Load();
    EXPECT_EQ(Texts().GetLocalizedStringWithFormat("&key.hello", "5"), "friend: 5 coins");
    for (const std::string name :
         {"%{NAME}", "%{secret}", "%s", "&key.secret", "<color=#ff0000>", R"(a\nb)", "50%"}) {
        // The name has to be set before InitConfigs, which takes it into the texts. Each name here
        // would mean something in a text: a reference, a place for a value, a key, a tag or a line
        // break.
        Common().Name = name;
        LocaleConfigManager::Instance().InitConfigs();
        std::string text = Texts().GetLocalizedStringWithFormat("&key.hello", "5");
        // Invisible word joiners, U+2060, break up what could be read as a tag. Each takes three
        // bytes in UTF-8, hence the 3 when they are erased for the comparison.
        EXPECT_EQ(text.find("<color"), text.npos);
        // What keeps the letters apart can't be seen.
        for (std::size_t at; (at = text.find("\u2060")) != text.npos;) text.erase(at, 3);
        EXPECT_EQ(text, name + ": 5 coins");
    }
}

TEST_F(LocalizationTest, TimesHaveTheUnitsOfTheLanguage) {
    words = {
        {"UI_common_time_h", "%s Std."}, {"UI_common_time_hm", "%s:%s Std."}, {"UI_common_time_d", "%s T."}};
    Load();
    // English times come back unchanged, even though the tables of this test give English the same
    // units as German.
    EXPECT_EQ(TimeUtils::InOwnUnits("23h53m"), "23h53m");
    Texts().SetCurrentLocale("de");
    for (const auto& [english, german] : std::map<std::string, std::string>{
             {"2h", "2 Std."}, {"23h53m", "23:53 Std."}, {"1h 30m", "1:30 Std."}, {"2D", "2 T."}})
        EXPECT_EQ(TimeUtils::InOwnUnits(english), german);
}

TEST_F(LocalizationTest, ALanguageWithoutATableSpeaksEnglish) {
    words = {{"hello", "Hello"}};
    files["Configs/LocaleConfig/locale_de"] = "";
    files["Configs/LocaleConfig/locale_story_fr"] = R"([{"Key": "hel)";
    files["Configs/LocaleConfig/locale_it"] = R"([{"Key": "hello", "Value": "Ciao"}])";
    // Without this, Load would give the Italian story table the general "Hello" beside "Ciao". An
    // empty list is valid, so no error is expected for it.
    files["Configs/LocaleConfig/locale_story_it"] = "[]";
    Load();
    // The cut text has 13 characters, so the fault is found at column 14, just past its end.
    EXPECT_EQ(Errors(),
              "Configs/LocaleConfig/locale_de: the texts are missing\n"
              "Configs/LocaleConfig/locale_story_fr: line 1, column 14: no valid JSON: invalid string: "
              "missing closing quote");
    for (const char* locale : {"de", "fr"}) EXPECT_EQ(Texts().GetLocalizedString("hello", locale), "Hello");
    EXPECT_EQ(Texts().GetLocalizedString("hello", "it"), "Ciao");
}

TEST_F(LocalizationTest, KnowsTheDevicesLanguage) {
    // Chinese counts only by region or script: TW, HK, MO and Hant lead to zht, while zh_CN gets
    // English like any language that isn't supported.
    const struct {
        const char* device;
        const char* locale;
    } cases[] = {
        {"de_AT.UTF-8", "de"}, {"pt_BR", "pt"},
        {"ja_JP.UTF-8", "jp"}, {"ko_KR.UTF-8", "kr"},
        {"ru", "ru"},          {"zh_TW.UTF-8", "zht"},
        {"zh_HK", "zht"},      {"zh_MO.big5", "zht"},
        {"zh_Hant_SG", "zht"}, {"zh_CN.UTF-8", "en"},
        {"C", "en"},           {"C.UTF-8", "en"},
        {"POSIX", "en"},       {"", "en"},
        {"nl_NL", "en"},
    };
    for (const auto& [device, locale] : cases)
        EXPECT_EQ(LocalizationManager::GetSystemLanguage(device), locale) << device;

    // LC_ALL goes before LC_MESSAGES and that before LANG, but an empty value is passed over, so
    // the Italian one counts.
    setenv("LANG", "fr_FR.UTF-8", 1);
    setenv("LC_MESSAGES", "it_IT.UTF-8", 1);
    setenv("LC_ALL", "", 1);
    EXPECT_EQ(LocalizationManager::GetSystemLanguage(), "it") << "an empty value says nothing";
}

TEST_F(LocalizationTest, KeepsTheLanguageThatWasChosen) {
    // The environment belongs to the whole process, so what another test has set there may still
    // hold.
    unsetenv("LC_ALL");
    setenv("LC_MESSAGES", "es_ES.UTF-8", 1);
    Texts().MatchLanguage();
    EXPECT_EQ(Texts().GetCurrentLocale() + " " + Common().OrigLocale.Get(), "es es");
    EXPECT_TRUE(Texts().SetCurrentLocale("kr"));
    // kr is refused because it is the current one already, the others because they aren't
    // supported.
    for (const char* refused : {"kr", "zh", ""}) EXPECT_FALSE(Texts().SetCurrentLocale(refused)) << refused;

    // The language chosen in the game goes before the device's, while OrigLocale still tells what
    // the device had.
    Texts().MatchLanguage();
    EXPECT_EQ(Texts().GetCurrentLocale() + " " + Common().OrigLocale.Get(), "kr es");
    Common().Locale = "id";
    Texts().MatchLanguage();
    EXPECT_EQ(Texts().GetCurrentLocale() + " " + Common().Locale.Get(), "es es")
        << "nobody speaks the saved one";
}

TEST_F(LocalizationTest, EachLanguageHasANameOfItsOwn) {
    EXPECT_EQ(LanguageModel::GetLocale() + " " + LanguageModel::GetOrigLLocale(), "en en");
    LanguageModel::SetLocale("fr");
    EXPECT_EQ(LanguageModel::GetLocale(), "fr");
    const auto all = LanguageModel::GetCfg();
    // More languages have a name than can be chosen: 19 against 10 enabled.
    EXPECT_EQ(all.size(), 19u);
    EXPECT_EQ(std::ranges::count_if(all, [](const auto& one) { return one.second.IsEnabled; }), 10);
    // An unknown language has an empty name, so only the Dutch one is left of the two.
    EXPECT_EQ(LanguageModel::NameOf("nl") + LanguageModel::NameOf("xx"), "Nederlands");
}

}  // namespace
