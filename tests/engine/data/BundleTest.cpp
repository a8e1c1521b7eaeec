/*
 * Packs entries into a bundle, writes the bytes to a file and opens it again, whole, damaged,
 * oversized or enciphered. The fixture holds the file and the entries, and its Open turns bytes
 * into a bundle, or null where they are refused. The secret is shared by all bundles of the
 * process, so the fixture resets it after each test.
 */
#include "engine/data/Bundle.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

namespace {

const std::string picture = "\x89PNG not really, but stored as it is";

class BundleTest : public testing::Test {
protected:
    ~BundleTest() override {
        std::filesystem::remove(file_);
        Bundle::SetSecret({});
    }
    std::shared_ptr<const Bundle> Open(const std::string& bytes) const {
        std::ofstream(file_, std::ios::binary) << bytes;
        return Bundle::Open(file_);
    }

    const std::filesystem::path file_ =
        std::filesystem::temp_directory_path() / ("bundle" + std::to_string(getpid()) + ".ab");
    const Bundle::Entries entries_ = {
        {"GlobalData.json", "[1]"}, {"Page.0.png", picture}, {"empty.json", ""}};
};

TEST_F(BundleTest, ResourcesAreFoundByNameAndKindWhateverTheirCase) {
    const auto bundle = Open(Bundle::Pack(entries_));
    ASSERT_TRUE(bundle);
    // The open bundle must get along without its file from here on.
    std::filesystem::remove(file_);
    EXPECT_EQ(bundle->Read("globalDATA", ResourceKind::Table), "[1]");
    EXPECT_EQ(bundle->Read("page.0.PNG", ResourceKind::Picture), picture);
    EXPECT_EQ(bundle->Read("Empty", ResourceKind::Table), "");
    EXPECT_FALSE(bundle->Read("globaldata", ResourceKind::Template));
    // As case doesn't count, these two names are the same one.
    EXPECT_THROW(Bundle::Pack({{"a.json", ""}, {"A.json", ""}}), std::runtime_error);
}

TEST_F(BundleTest, ADamagedOneNeverOpens) {
    EXPECT_FALSE(Bundle::Open(file_)) << "there is none";
    const std::string whole = Bundle::Pack(entries_);
    for (std::size_t size = 0; size < whole.size(); size += 7)
        EXPECT_FALSE(Open(whole.substr(0, size))) << size;
    std::string changed = whole;
    // The picture lies in the bundle as it is, so its text can be found and a single letter
    // changed.
    changed[changed.find("really")] = 'R';
    EXPECT_FALSE(Open(changed));
}

TEST_F(BundleTest, ASmallOneNeverUnfoldsToAllMemory) {
    // Zeros shrink to almost nothing. Sixteen entries of 4 MiB unfold to 64 MiB, which is still
    // accepted; one byte more is not.
    const std::string zeros(4 << 20, '\0');
    Bundle::Entries many;
    for (int i = 0; i < 16; ++i) many[std::to_string(i)] = zeros;
    EXPECT_TRUE(Open(Bundle::Pack(many)));
    many["one more"] = "0";
    EXPECT_FALSE(Open(Bundle::Pack(many)));
}

TEST_F(BundleTest, EncipheredOnesNeedTheirKey) {
    Bundle::SetSecret("key");
    const std::string bytes = Bundle::Pack(entries_);
    // The same word is found in a plain bundle, as the test of damaged ones relies on.
    EXPECT_EQ(bytes.find("really"), bytes.npos);
    ASSERT_TRUE(Open(bytes));
    EXPECT_EQ(Open(bytes)->Read("page.0.png", ResourceKind::Picture), picture);
    for (const char* wrong : {"", "other"}) {
        // The secret counts at the time of opening, so it can be changed after the packing.
        Bundle::SetSecret(wrong);
        EXPECT_FALSE(Open(bytes));
    }
}

}  // namespace
