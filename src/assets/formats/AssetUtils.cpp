/*
 * Computes MD5 digests as text and empties folders. Files and bytes in memory go through the same
 * Md5 class, so equal content gives equal text whichever way it came. HasMd5 builds on
 * BuildFileMd5 and its empty result for files that can't be digested.
 */
#include "assets/formats/AssetUtils.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <vector>

#include "engine/system/Log.h"

namespace {

// The MD5 of bytes that come one part after another.
class Md5 {
public:
    Md5() { EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr); }
    void Add(std::string_view bytes) { EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()); }
    // Finishes the digest, so nothing may be added afterwards. Two digits for each byte keep
    // leading zeros: 0x0a becomes "0a", and MD5's 16 bytes make 32 characters.
    std::string Text() {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned length = 0;
        EVP_DigestFinal_ex(context_.get(), digest, &length);
        return fmt::format("{:02x}", fmt::join(digest, digest + length, ""));
    }

private:
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_{EVP_MD_CTX_new(), &EVP_MD_CTX_free};
};

}  // namespace

std::string AssetUtils::BuildFileMd5(const std::filesystem::path& file) {
    if (!std::filesystem::exists(file)) return {};
    std::ifstream stream(file, std::ios::binary);
    std::vector<char> part(1 << 18);
    Md5 digest;
    // The last read usually comes up short and fails, yet gcount() still tells what arrived. With
    // 300000 bytes, the reads bring 262144, then 37856, then nothing, which ends the loop.
    while (stream.read(part.data(), std::streamsize(part.size())) || stream.gcount() > 0)
        digest.Add({part.data(), std::size_t(stream.gcount())});
    // The loop also ends when the file can't be opened or a read breaks off; reaching the end is
    // what makes the digest count.
    if (stream.eof() && !stream.bad()) return digest.Text();
    Log::Error(file.string() + ": can't be read");
    return {};
}

bool AssetUtils::HasMd5(const std::filesystem::path& file, std::string_view md5) {
    // Without the first test, an empty MD5 would equal the empty result for a missing file.
    return !md5.empty() && BuildFileMd5(file) == md5;
}

std::string AssetUtils::CreateMD5(std::string_view bytes) {
    Md5 digest;
    digest.Add(bytes);
    return digest.Text();
}

void AssetUtils::Empty(const std::filesystem::path& folder) {
    std::error_code error;
    // A folder that can't be opened gives no entries and no log line.
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        std::filesystem::remove_all(entry.path(), error);
        if (error) Log::Error(entry.path().string() + ": " + error.message());
    }
}
