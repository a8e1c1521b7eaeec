/*
 * Checks that decoding gives back what was encoded, and that malformed text throws instead of
 * yielding the bytes read so far.
 */
#include "util/formats/Base64.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(Base64Test, OnlyWholeTextsAreRead) {
    for (const std::string bytes : {"", "a", "ab", "abc", "\xFF\xFE\x00 "})
        EXPECT_EQ(Base64::Decode(Base64::Encode(bytes)), bytes);
    for (const char* text : {"YWJj-", "YW-=", "YWJjYW--", "YW=j", "YWJj YWJ", "YWJjY", "===="})
        EXPECT_THROW(Base64::Decode(text), std::invalid_argument) << text;
}
