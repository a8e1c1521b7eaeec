#include "engine/data/Bundle.h"

#include <zip.h>

#include <algorithm>
#include <array>
#include <mutex>
#include <stdexcept>

#include "engine/system/Program.h"

namespace {

std::string secret;

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using ArchivedFile = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

std::string InSmallLetters(std::string text) {
    std::ranges::transform(text, text.begin(),
                           [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + 32 : letter; });
    return text;
}

// All entries together; the largest bundle has a thirtieth of it. A small file could unfold to any size.
constexpr std::size_t mostBytes = 1 << 26;

// To the end, where its checksum is compared; none when it is damaged, or has more than `most` bytes.
std::optional<std::string> ReadEntry(zip_t* archive, zip_uint64_t index, std::size_t most) {
    const ArchivedFile file(zip_fopen_index(archive, index, 0), &zip_fclose);
    if (!file) return {};
    // While it grows, a room's picture would be copied several times. A damaged entry may claim any size.
    zip_stat_t stat;
    const bool isKnown = zip_stat_index(archive, index, 0, &stat) == 0 && (stat.valid & ZIP_STAT_SIZE);
    std::string bytes;
    bytes.reserve(isKnown ? std::min<std::size_t>(stat.size, most) : 0);
    std::array<char, 1 << 16> part;
    zip_int64_t size;
    while ((size = zip_fread(file.get(), part.data(), part.size())) > 0) {
        if (std::size_t(size) > most - bytes.size()) return {};
        bytes.append(part.data(), std::size_t(size));
    }
    if (size < 0) return {};
    return bytes;
}

// Pictures and sounds are as small as they get.
bool IsPacked(const std::string& name) {
    return name.ends_with(".webp") || name.ends_with(".png") || name.ends_with(".ogg");
}

void Check(bool isDone, zip_t* archive) {
    if (!isDone) throw std::runtime_error(std::string("a bundle can't be packed: ") + zip_strerror(archive));
}

void AddEntry(zip_t* archive, const std::string& name, const std::string& bytes) {
    zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
    Check(source, archive);
    const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0) zip_source_free(source);
    Check(index >= 0, archive);
    const auto entry = zip_uint64_t(index);
    // A time would make every packing different.
    constexpr zip_uint16_t firstOfJanuary1980 = 0x21;
    Check(zip_file_set_dostime(archive, entry, 0, firstOfJanuary1980, 0) == 0, archive);
    const int method = IsPacked(name) ? ZIP_CM_STORE : ZIP_CM_DEFLATE;
    Check(zip_set_file_compression(archive, entry, method, 9) == 0, archive);
    if (!secret.empty())
        Check(zip_file_set_encryption(archive, entry, ZIP_EM_AES_256, secret.c_str()) == 0, archive);
}

}  // namespace

std::shared_ptr<const Bundle> Bundle::Open(const std::filesystem::path& file) {
    const Archive archive(zip_open(file.c_str(), ZIP_RDONLY, nullptr), &zip_discard);
    if (!archive) return nullptr;
    if (!secret.empty()) zip_set_default_password(archive.get(), secret.c_str());
    auto bundle = std::make_shared<Bundle>();
    std::size_t left = mostBytes;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        const char* name = zip_get_name(archive.get(), zip_uint64_t(i), 0);
        auto bytes = ReadEntry(archive.get(), zip_uint64_t(i), left);
        if (!name || !bytes) return nullptr;
        left -= bytes->size();
        bundle->entries_[InSmallLetters(name)] = std::move(*bytes);
    }
    return bundle;
}

std::optional<std::string> Bundle::Read(std::string_view name, ResourceKind kind) const {
    const auto entry = entries_.find(InSmallLetters(Resources::FileName(name, kind)));
    return entry == entries_.end() ? std::nullopt : std::optional(entry->second);
}

bool Bundle::Has(std::string_view name, ResourceKind kind) const {
    return entries_.contains(InSmallLetters(Resources::FileName(name, kind)));
}

void Bundle::SetSecret(std::string newSecret) { secret = std::move(newSecret); }

std::string Bundle::Pack(const Entries& entries) {
    Entries sorted;  // By the names that they get, so that their order is always the same.
    for (const auto& [name, bytes] : entries)
        if (!sorted.emplace(InSmallLetters(name), bytes).second)
            throw std::runtime_error("a bundle can't hold \"" + name + "\" twice");

    zip_source_t* buffer = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> target(buffer, &zip_source_free);
    zip_source_keep(buffer);  // The archive gives one back when it is closed.
    Archive archive(nullptr, &zip_discard);
    {
        // The first archive of the program fills numbers that the others read.
        static std::mutex mutex;
        std::lock_guard lock(mutex);
        archive.reset(zip_open_from_source(buffer, ZIP_CREATE | ZIP_TRUNCATE, nullptr));
    }
    if (!archive) throw std::runtime_error("a bundle can't be packed");
    for (const auto& [name, bytes] : sorted) AddEntry(archive.get(), name, bytes);
    Check(zip_close(archive.get()) == 0, archive.get());
    (void)archive.release();

    zip_stat_t stat;
    if (zip_source_stat(buffer, &stat) != 0 || zip_source_open(buffer) != 0)
        throw std::runtime_error("a bundle is packed but can't be read");
    std::string file(stat.size, '\0');
    const zip_int64_t size = zip_source_read(buffer, file.data(), stat.size);
    zip_source_close(buffer);
    if (size != zip_int64_t(stat.size)) throw std::runtime_error("a bundle is packed but can't be read");
    return file;
}

BundleRequest::BundleRequest(std::filesystem::path file)
    : bundle_(std::async(Program::IsLive() ? std::launch::async : std::launch::deferred,
                         [file = std::move(file)] { return Bundle::Open(file); })) {}

bool BundleRequest::IsDone() const {
    if (!Program::IsLive()) bundle_.wait();
    return bundle_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
