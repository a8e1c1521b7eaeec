/*
 * Checks the AES encryption of texts, whose key comes from the settings, and the masking of listed
 * words. The key has to be set before the first encryption.
 */
#include <gmock/gmock.h>

#include "network/spare/AESUtils.h"
#include "network/spare/MaskWord.h"
#include "support/World.h"

namespace {

// The key is a setting, and only one can be chosen in a run.
class AESUtilsTest : public WorldTest {
protected:
    static void SetKey(const std::string& key) {
        files["Settings/ConfigurationController"] = "{\"AesKey\": \"" + key + "\"}";
    }
};

TEST_F(AESUtilsTest, ReadsWhatItHasWrittenAndNothingElse) {
    SetKey("a key of 24 bytes, so so");
    for (const std::string data : {"", "short", "exactly 16 bytes", "somewhat longer than a block"}) {
        const std::string cipherText = AESUtils::AESEncrypt(data);
        // Sixteen bytes come on top of the padded data, and padding is added even to full blocks:
        // 16 bytes of data take 16 + 16 + 16 = 48, an empty text 32.
        EXPECT_EQ(cipherText.size(), 16 + data.size() / 16 * 16 + 16);
        EXPECT_NE(cipherText, AESUtils::AESEncrypt(data));
        EXPECT_EQ(AESUtils::AESDecrypt(cipherText), data);
    }
    std::string damaged = AESUtils::AESEncrypt("data");
    damaged.back() ^= 0x40;  // The padding ends with 12, and says 76 now.
    // In turn: nothing at all, no block beyond the 16 extra bytes, a length that is no multiple of
    // 16, and broken padding.
    for (const std::string& data : {std::string(), std::string(16, 'a'), std::string(33, 'a'), damaged})
        EXPECT_THROW(AESUtils::AESDecryptBytes(data), std::invalid_argument) << data.size();
}

TEST_F(AESUtilsTest, AWrongKeyIsRefused) {
    SetKey("short");
    EXPECT_THROW(AESUtils::AESEncrypt("data"), std::invalid_argument);
}

TEST(MaskWordTest, CoversWholeWordsInWhateverLetterCase) {
    MaskWord::SetWords({"darn", "da", "blast", "Übel", "x"});
    // The longest word wins: DARN is covered whole, though "da" fits too. A word also counts
    // inside a longer one, as in "dart", and the broken start in "blasBlast" doesn't hide what
    // follows. Ü gets one star, although UTF-8 needs two bytes for it.
    const std::pair<const char*, const char*> cases[] = {{"DARN it", "**** it"},
                                                         {"dart", "**rt"},
                                                         {"blas", "blas"},
                                                         {"blasBlast", "blas*****"},
                                                         {"ein ÜBEL", "ein ****"},
                                                         {"dadarndarn", "**********"},
                                                         {"", ""},
                                                         {"X-ray", "*-ray"}};
    for (const auto& [text, covered] : cases) {
        EXPECT_EQ(MaskWord::Format(text), covered);
        EXPECT_EQ(MaskWord::Check(text), std::string(text) == covered) << text;
    }
}

}  // namespace
