/*
 * Checks that texts are stored enciphered, come back unchanged, and are refused once the stored
 * form or the key no longer fits. Utils enciphers and deciphers through the shared RijndaelManager
 * and keeps the result in Preferences, so the tests can look at the stored text or replace it
 * behind its back. The key must be provided before anything is saved or read.
 */
#include <functional>

#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "support/Saves.h"
#include "util/RijndaelManager.h"
#include "util/Utils.h"

namespace {

// With the key 000102...1f and the vector 000102...0f.
class LocalDataTest : public WorldTest {
protected:
    LocalDataTest() { ProvideKey(); }
};

TEST_F(LocalDataTest, StoresWhatTheOpensslCommandReadsAndWrites) {
    // openssl enc -aes-256-cbc -K 0001... -iv 0001... -base64 -A
    const struct {
        const char* text;
        const char* stored;
    } cases[] = {{"coins: 5", "rvobWzA2/XMSMGBJlS3qJA=="},
                 {"16 bytes exactly", "eEg2RJ1KC/+eVkyIpdAp5o3K286mccRuVPywQXbwkp4="},
                 {"Schöne Grüße, 玩家!", "JaJYAkJI47/kWTzSqIoS0b+3+oDxbdaGKf5hFr0B+C4="}};
    for (const auto& [text, stored] : cases) {
        Utils::SaveToLocal("purse", text);
        EXPECT_EQ(Preferences::GetText("purse"), stored);
        EXPECT_EQ(Utils::ReadFromLocal("purse", "nothing"), text);
    }
    EXPECT_EQ(Utils::ReadFromLocal("another purse", "nothing"), "nothing");
}

TEST_F(LocalDataTest, EnciphersWhatIsNoText) {
    const RijndaelManager& cipher = RijndaelManager::Instance();
    // The length is given because the bytes begin with a zero, which would otherwise end the text.
    const std::string bytes("\0\xFF\0", 3);
    EXPECT_EQ(cipher.EncryptBytesToBytes(bytes).size(), 16u);
    EXPECT_EQ(cipher.DecryptBytesFromBytes(cipher.EncryptBytesToBytes(bytes)), bytes);
    EXPECT_THROW(cipher.EncryptBytesToBytes(""), std::invalid_argument);
    EXPECT_THROW(cipher.DecryptBytesFromBytes(""), std::invalid_argument);
}

TEST_F(LocalDataTest, NeverTakesDamagedDataForGood) {
    Utils::SaveToLocal("purse", "coins: 5");
    const std::string good = Preferences::GetText("purse");
    // Each is spoiled in another way. Without its first four characters, for example, the text is
    // still proper base64, but its 13 bytes are no whole block.
    const std::string damaged[] = {"",         good.substr(1), good.substr(4),      "!" + good.substr(1),
                                   good + "=", good + good,    " " + good.substr(1)};
    for (const std::string& text : damaged) {
        Preferences::SetText("purse", text);
        EXPECT_ANY_THROW(Utils::ReadFromLocal("purse", "nothing")) << text;
    }

    Preferences::SetText("purse", good);
    // One changed bit of the key must make even the undamaged text unreadable, instead of giving
    // back nonsense.
    RijndaelManager::Instance().RijndaelKey[0] ^= 1;
    EXPECT_ANY_THROW(Utils::ReadFromLocal("purse", "nothing"));
}

TEST_F(LocalDataTest, KeepsTheOldTextWhenThereIsNothingToStore) {
    Utils::SaveToLocal("purse", "coins: 5");
    // The refusal comes before anything is written, so the old entry survives.
    EXPECT_THROW(Utils::SaveToLocal("purse", ""), std::invalid_argument);
    EXPECT_EQ(Utils::ReadFromLocal("purse", "nothing"), "coins: 5");
}

TEST_F(LocalDataTest, RefusesAKeyThatIsNoGood) {
    std::string vector = "000102030405060708090a0b0c0d0e0f", key = vector + vector;
    // Spoils one setting at a time and restores it afterwards, so that the other one is good and
    // can't be the cause. The bad values are empty, one byte too long, one byte too short, and not
    // hexadecimal.
    for (std::string* setting : {&key, &vector}) {
        const std::string good = *setting;
        for (const std::string& bad : {std::string(), good + "00", good.substr(2), "xy" + good.substr(2)}) {
            *setting = bad;
            files["Settings/ConfigurationController"] =
                R"({"local_data_key": ")" + key + R"(", "local_data_iv": ")" + vector + R"("})";
            EXPECT_THROW(RijndaelManager().InitImmediately(), UsageError) << bad;
        }
        *setting = good;
    }
}

}  // namespace
