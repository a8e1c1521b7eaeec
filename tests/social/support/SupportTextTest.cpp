/*
 * Checks how a reply of the support becomes rich text: web addresses turn into links, and whatever
 * else could be read as markup is made harmless.
 */
#include "social/support/SupportText.h"

#include <gtest/gtest.h>

namespace {

TEST(SupportText, MakesLinksOfAddresses) {
    // A full stop or comma after an address stays outside the link. The invisible word joiner
    // U+2060 breaks up "&x", "<c" and "%{" in the shown text, while the href keeps the address
    // unchanged. A host needs a dot, so localhost stays plain.
    const struct {
        std::string reply, shown;
    } cases[] = {
        {"See https://example.org/help?id=1&x=2, then write.",
         "See <a href=https://example.org/help?id=1&x=2>https://example.org/help?id=1&\u2060x=2</a>, then "
         "write."},
        {"https://a.org https://a.org",
         "<a href=https://a.org>https://a.org</a> <a href=https://a.org>https://a.org</a>"},
        {"https://a.org/b and https://a.org/b/c",
         "<a href=https://a.org/b>https://a.org/b</a> and <a href=https://a.org/b/c>https://a.org/b/c</a>"},
        {"Here: http://127.0.0.1:4000/page.",
         "Here: <a href=http://127.0.0.1:4000/page>http://127.0.0.1:4000/page</a>."},
        {"www.example.org, http://, https://localhost, http",
         "www.example.org, http://, https://localhost, http"},
        {"https://a.org/<color=red>", "<a href=https://a.org/>https://a.org/</a><\u2060color=red>"},
        {"100% <a href=x>%{NAME}", "100%\u2060 <\u2060a href=x>%\u2060{NAME}"},
        {"", ""},
    };
    for (const auto& test : cases) EXPECT_EQ(SupportText::WithLinks(test.reply), test.shown);
    // Each of the 10000 letters could begin an address, yet the text comes back as it was.
    const std::string longOne(10000, 'h');
    EXPECT_EQ(SupportText::WithLinks(longOne), longOne);
}

}  // namespace
