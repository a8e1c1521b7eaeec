/*
 * Proves that the game's texts exist in every supported language, refer only to texts that exist,
 * and fit where they are shown. Check first learns the texts and fonts, then goes through the text
 * files, the source code and the templates, and all three add to one sorted set of findings.
 * Templates are laid out with real labels, once for each language. One test expects no finding in
 * the real content, another plants faults and expects each by name, and a third compares dates.
 */
#include "packer/Texts.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <regex>
#include <set>

#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/localization/formats/LocaleTable.h"
#include "engine/draw/Label.h"
#include "engine/objects/Blueprint.h"
#include "engine/objects/TemplateReader.h"
#include "engine/time/Clock.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UIRect.h"
#include "packer/Fonts.h"
#include "packer/People.h"
#include "packer/Sources.h"
#include "support/Saves.h"
#include "util/StringUtils.h"
#include "util/TimeUtils.h"
#include "util/Utils.h"

namespace fs = std::filesystem;

namespace {

// What a text has room for, in order: "%s", "{0}".
std::vector<std::string> PlaceholdersOf(const std::string& text) {
    // Braces count only around digits, so a reference such as %{buy} is no placeholder. The
    // results are compared as lists, so a changed order is a difference too.
    static const std::regex placeholder(R"(%[sS]|\{\d+\})");
    std::vector<std::string> found;
    for (std::sregex_iterator match(text.begin(), text.end(), placeholder), end; match != end; ++match)
        found.push_back(match->str());
    return found;
}

// A length of time, "23h59m", has other units in other languages.
bool IsTime(const std::string& text) {
    // The whole text has to match: "23h59m" is a time, "12 coins" isn't.
    static const std::regex time(R"((\d+[dhm])+)");
    return std::regex_match(text, time);
}

// Tells words from mere numbers and signs. The letter is taken as unsigned because isalpha isn't
// defined for negative values, which bytes beyond ASCII may have as plain char.
bool HasLetters(std::string_view text) {
    return std::ranges::any_of(text, [](unsigned char letter) { return std::isalpha(letter); });
}

// Takes from a template only what decides where its words lie, so that none of its hooks runs.
void TakeWords(const ComponentText& text, std::vector<JsonFault>& faults) {
    // A canvas inside a template gets the size that CheckTemplates gives the outer one, so that
    // its labels have the same room.
    if (text.className == "Canvas") Blueprint::Rectangle(text.node).SetSizeDelta({1365, 768});
    if (text.className != "Label" && text.className != "LocalizeRichText" && text.className != "Layout")
        return;
    const ComponentType& type = *ComponentType::Find(text.className);
    Component& component = Blueprint::GetOrAdd(text.node, type);
    // A value without braces belongs to the first field of its type: "Label": "12 coins" is read
    // as {"text":"12 coins"}.
    const std::string named =
        text.fields.starts_with('{')
            ? text.fields
            : fmt::format("{{\"{}\":{}}}", type.fields->FieldsOf().front().name, text.fields);
    // The cast to void* gives the start of the whole object, whatever its class, and the fields
    // are filled from there.
    Json::Read(named, dynamic_cast<void*>(&component), *type.fields, {.faults = &faults});
}

// Parts that are hidden at first have words too, so everything is switched on before it is
// measured.
void ShowAll(SceneObject& tree) {
    tree.SetActive(true);
    for (const auto& child : tree.Children()) ShowAll(*child);
}

// Reads the words of the game as its players do: in every language, where they stand.
class Texts : public SaveTest {
protected:
    // All that is wrong, a line for each finding.
    std::string Check(const fs::path& content, const fs::path& sources) {
        // Has to come first: the checks look keys up in what it learns, and the labels need its
        // fonts and languages.
        Learn(content);
        CheckWords(content / "texts");
        CheckSources(sources);
        CheckTemplates(content / "templates");
        return fmt::format("{}", fmt::join(faults_, "\n"));
    }

    void Learn(const fs::path& content) {
        texts_ = packer::ReadTexts(content / "texts");
        for (const packer::Text& text : texts_) known_.insert(text.key);
        // Styles and fonts come from the real content whatever folder is passed, so made-up texts
        // are measured with the game's own letters.
        const std::string styles = packer::ReadJson("content/styles.json");
        auto letters =
            packer::MakeFontFiles("content/fonts.json", Json::Read<std::map<std::string, TextStyle>>(styles));
        letters["Settings/Styles"] = styles;
        for (const auto& [path, bytes] : letters) files[path] = bytes;
        // Comes after the fonts and styles are in files, and before the languages are added.
        Start();
        for (const std::string language : supportedLocales) {
            LocaleRows rows;
            // A text without words in this language gets no row here. CheckWords is the one to
            // tell of the gap.
            for (const packer::Text& text : texts_)
                if (const auto words = text.words.find(language); words != text.words.end())
                    rows.push_back({text.key, words->second});
            LocaleConfigManager::Instance().AddLocaleConfig(language, Json::Write(rows));
        }
    }

private:
    void CheckWords(const fs::path& folder) {
        // The first pattern finds "%{buy}" and takes out the key. The second finds "%buy", a
        // reference without braces, and passes over "%s" as well as a percent sign that no word
        // follows.
        static const std::regex reference(R"(%\{(.+?)\})"), bare(R"(%(?![sS])\w+)");
        for (const auto& [key, words, file] : texts_)
            for (const std::string language : supportedLocales) {
                const auto tell = [&, &key = key, &file = file](const std::string& what) {
                    faults_.insert(fmt::format("{}: {}, {}: {}", fs::relative(file, folder).string(), key,
                                               language, what));
                };
                const auto found = words.find(language);
                // An empty text counts as missing. Nothing more can be said of it, so the other
                // checks are skipped for this language.
                if (found == words.end() || found->second.empty()) {
                    tell("is missing");
                    continue;
                }
                const std::string& text = found->second;
                for (std::sregex_iterator match(text.begin(), text.end(), reference), end; match != end;
                     ++match)
                    if (!known_.contains((*match)[1]))
                        tell(fmt::format("there is no text \"{}\"", (*match)[1].str()));
                // Tells only the first one in a text; the next shows once that is mended.
                if (std::smatch match; std::regex_search(text, match, bare))
                    tell(fmt::format("{} has no braces", match.str()));
                // English is the measure. Without an English text there is nothing to compare
                // with, and its absence has been told already.
                const auto english = words.find("en");
                if (english != words.end() && PlaceholdersOf(text) != PlaceholdersOf(english->second))
                    tell("its placeholders differ from the English ones");
            }
    }

    void Need(const std::string& key, const std::string& place) {
        if (!known_.contains(key)) faults_.insert(fmt::format("{}: there is no text \"{}\"", place, key));
    }

    void CheckSources(const fs::path& folder) {
        // The pattern holds a bracket followed by a quote, which would end a plain raw string,
        // hence the longer delimiter. It finds keys written as one whole literal, such as
        // "&key.buy".
        static const std::regex marked(R"re("&key\.([^"]+)")re");
        for (const char* ending : {".h", ".cpp"})
            for (const fs::path& file : packer::FilesBelow(folder, ending)) {
                // The file is searched as mere text, so a key in a comment has to exist too.
                const std::string code = packer::ReadFile(file);
                for (std::sregex_iterator match(code.begin(), code.end(), marked), end; match != end; ++match)
                    Need((*match)[1], fs::relative(file, folder));
            }
    }

    void CheckTemplates(const fs::path& folder) {
        // Some templates are made from the people and lie in no file of the folder, so the
        // reader's first function looks there before it looks on disk.
        const packer::People people("content", "content/people.json");
        TemplateReader reader(
            [&](const std::string& path) -> std::optional<std::string> {
                if (const auto made = people.Templates().find(path); made != people.Templates().end())
                    return made->second;
                const fs::path file = folder / (path + ".json");
                return fs::exists(file) ? std::optional(packer::ReadJson(file)) : std::nullopt;
            },
            TakeWords,
            [&](const std::string& path, const JsonFault& fault) {
                // Faults in the templates themselves join the other findings, so they fail the
                // test as well.
                faults_.insert(path + ": " + fault.Text());
            });
        SceneObject& canvas = SceneObject::Make("Canvas");
        canvas.Add<UIRect>().SetSize({1365, 768});
        for (const fs::path& file : packer::FilesBelow(folder, ".json")) {
            const std::string path = fs::relative(file, folder).replace_extension();
            if (path.starts_with("Parts/")) continue;  // Their words come from those who use them.
            const auto tree = reader.Read(path);
            if (!tree) continue;
            // The copy hangs below the canvas, so that sizes which depend on the parent come out
            // for a screen of 1365 by 768.
            SceneObject& shown = tree->Clone(&canvas);
            CheckLabels(shown, path);
            // The two boxes are checked after CheckLabels, which has switched the whole tree on by
            // then. Keys made of digits alone belong to the story, and those with Guide_text_ to
            // the guide.
            if (path.ends_with("/UIStory"))
                CheckBox(shown.GetAt<Label>("Root/BottomGroup/DialogGroup/LeftDialogGroup/DialogText"),
                         std::regex(R"(\d+)"));
            if (path.ends_with("/GuideNpc"))
                CheckBox(shown.GetAt<Label>("UIGuideNPC/Text"), std::regex(R"(Guide_text_\d+)"));
            // Clears the canvas, so that the next template stands there alone.
            canvas.DestroyChildren();
        }
    }

    void CheckLabels(SceneObject& tree, const std::string& path) {
        ShowAll(tree);
        std::vector<std::pair<Label*, std::string>> worded;
        for (Label* label : tree.GetAll<Label>()) {
            // A Term set at the label's LocalizeRichText goes before the label's own text.
            const auto* letters = label->Owner().Get<LocalizeRichText>();
            const std::string& words = letters && !letters->Term.empty()
                                           ? static_cast<const std::string&>(letters->Term)
                                           : label->text;
            const std::string text(StringUtils::Trimmed(words));
            // Letters that are neither a known key nor a time are words somebody wrote straight
            // into the template. They are told, and not measured. Known keys, times and bare
            // numbers are kept for measuring, and empty labels are left out.
            if (HasLetters(text) && !known_.contains(text) && !IsTime(text))
                Need(text, PlaceOf(*label, tree, path));
            else if (!text.empty())
                worded.emplace_back(label, text);
        }
        for (const std::string language : supportedLocales) {
            LocalizationManager::Instance().SetCurrentLocale(language);
            for (const auto& [label, text] : worded) {
                // What is neither a key nor a time, such as a number, stays as it is in every
                // language.
                std::string words = text;
                if (known_.contains(text)) LocalizationManager::Instance().TryGetLocalizedString(text, words);
                if (IsTime(text)) words = TimeUtils::InOwnUnits(text);
                label->Owner().GetOrAdd<LocalizeRichText>().SetText(words, false);
            }
            // All labels get their words first, then the tree is laid out once, and only then is
            // each measured: one label's length can move or narrow another.
            Layout::Refresh(tree);
            for (const auto& [label, text] : worded)
                if (!label->Fits())
                    faults_.insert(
                        fmt::format("{}: {}, {}: doesn't fit", PlaceOf(*label, tree, path), text, language));
        }
    }

    // A box of the story shows many texts, and each has room in it without growing smaller: nobody reads more
    // in passing. The player may have the longest name.
    void CheckBox(Label* box, const std::regex& keys) {
        box->smallest = 0;
        for (const std::string language : supportedLocales) {
            LocalizationManager::Instance().SetCurrentLocale(language);
            // Set again after each change of language, since it goes into the texts of the current
            // one. Texts that contain the name are then measured with a very wide one.
            LocaleConfigManager::Instance().AddOrChangeKeyString("NAME", "Wwwwwwwwwwwwwwww");
            for (const std::string& key : known_) {
                // The whole key has to match, so a key that merely contains digits is no text of
                // the story.
                if (!std::regex_match(key, keys)) continue;
                // Relies on the box having this component, from its template or from CheckLabels,
                // which adds it to the labels it measures.
                box->Owner().Get<LocalizeRichText>()->SetTerm(key);
                if (!box->Fits()) faults_.insert(fmt::format("story: {}, {}: is too long", key, language));
            }
        }
    }

    static std::string PlaceOf(const Label& label, const SceneObject& tree, const std::string& path) {
        // Cuts off the tree's own path and the slash after it: with a tree at "Canvas/Shop", 11
        // characters long, "Canvas/Shop/Buy" leaves "Buy" from position 12. If the label is the
        // tree itself, the smaller number keeps substr within the text, and the rest is empty.
        const std::string place = label.Owner().Path();
        return path + ": " + place.substr(std::min(place.size(), tree.Path().size() + 1));
    }

    std::vector<packer::Text> texts_;
    // All keys, whatever languages they have words in, so a gap in one language isn't told as an
    // unknown key too.
    std::set<std::string> known_;
    // A set, so that a finding made twice is one line, and the order doesn't depend on the order
    // of the checks.
    std::set<std::string> faults_;
};

TEST_F(Texts, AreThereInAllLanguagesAndFit) { EXPECT_EQ(Check("content", "src"), ""); }

TEST_F(Texts, GiveADateAsTheLanguageDoes) {
    Learn("content");
    // Made from local time and then turned into UTC, so that 18:05 is shown in whatever time zone
    // the test runs.
    const std::int64_t evening = DateTime(2026, 12, 3, 18, 5).ToUtc().Milliseconds();
    // Stops at the same moment, so that GetDateString, which takes the current time, must give the
    // same text as the call with a time.
    Clock::SetWallTime(evening);
    const std::map<std::string, std::string> dates = {
        {"en", "03/12/2026, 18:05"}, {"de", "03.12.2026, 18:05"},   {"fr", "03/12/2026 18:05"},
        {"pt", "03/12/2026, 18:05"}, {"es", "03/12/2026, 18:05"},   {"it", "03/12/2026, 18:05"},
        {"ru", "03.12.2026, 18:05"}, {"kr", "2026. 12. 03. 18:05"}, {"jp", "2026/12/03 18:05"},
        {"zht", "2026/12/03 18:05"}};
    for (const std::string language : supportedLocales) {
        LocalizationManager::Instance().SetCurrentLocale(language);
        // at() throws for a language that isn't in the list, so a new one can't be added without
        // its form of a date.
        EXPECT_EQ(TimeUtils::DateAndTime(evening), dates.at(language)) << language;
        EXPECT_EQ(Utils::GetDateString(), dates.at(language)) << "now, in " << language;
    }
}

// Whoever forgets a word learns of it here, not from a player in Lisbon.
TEST_F(Texts, AreMissed) {
    const fs::path content = folder / "content", sources = folder / "src";
    // "buy" is there in all languages, but its Italian words are too long for the button. In "for"
    // German is missing, French refers to an unknown text, Portuguese has lost its %s, and Spanish
    // has a reference without braces.
    packer::WriteFile(content / "texts/shop.json", R"({
        "buy": {"en": "Buy", "de": "Kaufen", "fr": "Acheter", "pt": "Comprar", "es": "Comprar",
                "it": "Comprare subito", "ru": "Купить", "kr": "사기", "jp": "買う", "zht": "買"},
        "for": {"en": "%s for %{buy}", "fr": "%s à %{bye}", "pt": "por", "es": "%s, %buy", "it": "%s", "ru": "%s",
                "kr": "%s", "jp": "%s", "zht": "%s"}})");
    // Price uses the short form of a label, and its words are no key, so it is told as unknown and
    // not measured.
    packer::WriteFile(content / "templates/Shop.json", R"({"size": [300, 300], "children": [
        {"name": "Buy", "size": [96, 40], "Label": {"text": "buy", "size": 24}},
        {"name": "Price", "size": [90, 40], "Label": "12 coins"}]})");
    packer::WriteFile(sources / "Shop.cpp", R"(Show("&key.buy"); Show("&key.sell");)");
    // The lines are in the order of the set, by bytes: "Shop.cpp" is before "Shop:" because a dot
    // sorts before a colon, and capitals come before small letters.
    EXPECT_EQ(Check(content, sources),
              R"(Shop.cpp: there is no text "sell"
Shop: Buy: buy, it: doesn't fit
Shop: Price: there is no text "12 coins"
shop.json: for, de: is missing
shop.json: for, es: %buy has no braces
shop.json: for, fr: there is no text "bye"
shop.json: for, pt: its placeholders differ from the English ones)");
}

}  // namespace
