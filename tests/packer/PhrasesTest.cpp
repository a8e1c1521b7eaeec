/*
 * Marks the places where Japanese text may break and compares them with a list, in which a
 * placeholder stays whole and Latin or empty text gets no mark.
 */
#include "packer/Phrases.h"

#include <gtest/gtest.h>

namespace packer {

namespace {

TEST(PhrasesTest, AreMarkedInJapanese) {
    const Phrases phrases("content/phrases.json");
    const struct {
        const char *text, *parts;
    } cases[] = {
        {"新しいお部屋が届きました。見に行きましょう！", "新しい|お部屋が|届きました。|見に|行きましょう！"},
        {"よろしく、%{NAME}！ぐらぐらするものがあったら呼んでくれ。",
         "よろしく、|%{NAME}！|ぐらぐらする|ものが|あったら|呼んでくれ。"},
        // What the model alone takes apart: "かぼちゃ" and "におい".
        {"かぼちゃのにおいがする。", "かぼちゃのにおいが|する。"},
        {"OK", "OK"},
        {"", ""}};
    for (const auto& [text, parts] : cases) {
        std::string marked = phrases.Mark(text);
        // The zero width space takes three bytes in UTF-8, hence the 3.
        for (std::size_t at; (at = marked.find("\u200B")) != marked.npos;) marked.replace(at, 3, "|");
        EXPECT_EQ(marked, parts);
    }
}

}  // namespace

}  // namespace packer
