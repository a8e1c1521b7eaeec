/*
 * Reads, compares, writes and hashes files for the packer, and collects faults so that many can be
 * told at once. Refused is both the exception and the collection: Gather runs a task and keeps
 * what it throws, and ThrowIfAny throws the whole at the end. InParallel builds on this to run
 * tasks on several threads. ReadJson checks a text before it strips it, so callers get JSON that
 * has already been parsed once.
 */
#include "Sources.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <thread>
#include <vector>

namespace fs = std::filesystem;

namespace packer {

Refused::Refused(const fs::path& file, std::string_view place, std::string_view what)
    : lines{place.empty() ? fmt::format("{}: {}", file.string(), what)
                          : fmt::format("{}: {}: {}", file.string(), place, what)} {}

void Refused::Add(const fs::path& file, std::string_view place, std::string_view what) {
    lines.merge(Refused(file, place, what).lines);
}

// A Refused keeps its lines, which already name their file and place; other exceptions get those
// given here.
void Refused::Gather(const fs::path& file, std::string_view place, const std::function<void()>& task) {
    try {
        task();
    } catch (const Refused& found) {
        lines.insert(found.lines.begin(), found.lines.end());
    } catch (const std::exception& error) {
        Add(file, place, error.what());
    }
}

void Refused::ThrowIfAny() const {
    if (!lines.empty()) throw *this;
}

// Tasks run at the same time and in no fixed order, so they must guard what they share. One that
// fails doesn't stop the rest; all faults are thrown together when everything is done.
void InParallel(std::size_t count, const std::function<void(std::size_t)>& task) {
    std::atomic<std::size_t> next = 0;
    std::mutex mutex;
    Refused refused;
    auto work = [&] {
        Refused found;
        // The atomic counter gives each index to one thread. Faults stay in the thread's own
        // collection, so the lock is needed just once, at its end.
        for (std::size_t i; (i = next++) < count;) found.Gather("packer", "", [&] { task(i); });
        const std::lock_guard lock(mutex);
        refused.lines.merge(found.lines);
    };
    {
        // This block ends by joining the helpers, so refused is complete below and no thread
        // outlives the locals it uses.
        std::vector<std::jthread> helpers;
        // Starts at 1 because the caller works too: 10 tasks on 4 hardware threads make 3 helpers.
        // If the number of threads is unknown it is 0, and the caller does everything.
        for (std::size_t i = 1; i < std::min<std::size_t>(count, std::thread::hardware_concurrency()); ++i)
            helpers.emplace_back(work);
        work();
    }
    refused.ThrowIfAny();
}

std::vector<fs::path> FilesBelow(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && (ending.empty() || entry.path().extension() == ending))
            files.push_back(entry.path());
    // Directories are listed in no set order; sorting gives the same result on every run.
    std::sort(files.begin(), files.end());
    return files;
}

std::string ReadFile(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    // On some systems a directory opens like a file, so the stream alone doesn't tell.
    if (!stream || fs::is_directory(file)) throw Refused(file, "", "can't be read");
    return {std::istreambuf_iterator<char>(stream), {}};
}

void WriteFile(const fs::path& file, std::string_view text) {
    std::error_code error;
    // A file that already has this text isn't touched and keeps its time. The size is compared
    // first to spare reading; for a missing file it sets the error instead of throwing.
    if (fs::file_size(file, error) == text.size() && !error && ReadFile(file) == text) return;
    fs::create_directories(file.parent_path());
    // Written beside and then renamed, so a failed write leaves the former file whole.
    const fs::path beside = file.string() + ".new";
    std::ofstream stream(beside, std::ios::binary);
    stream.write(text.data(), std::streamsize(text.size()));
    // Closing writes out what is still buffered, so a full disk may show only after this.
    stream.close();
    if (!stream) throw Refused(file, "", "can't be written");
    fs::rename(beside, file);
}

namespace {

// Copies what counts: texts as they stand, everything else without blanks and comments.
std::string WithoutComments(std::string_view text) {
    std::string kept;
    kept.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"') {
            // A backslash skips the character after it, so an escaped quote doesn't end the text.
            std::size_t end = i + 1;
            while (end < text.size() && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
            kept += text.substr(i, end + 1 - i);
            i = end;
        } else if (text.substr(i, 2) == "//") {
            i = std::min(text.find('\n', i), text.size());
        } else if (text.substr(i, 2) == "/*") {
            i = std::min(text.find("*/", i + 2), text.size()) + 1;
        } else if (!std::isspace(static_cast<unsigned char>(text[i]))) {
            kept += text[i];
        }
    }
    return kept;
}

// Looks through a file's names while it is parsed. One that is given twice is a slip that no reader would
// see: the later value takes the place of the earlier.
class NameCheck {
public:
    using Event = nlohmann::json::parse_event_t;

    explicit NameCheck(const fs::path& file) : file_(file) {}

    // The end of an object isn't told, since nothing is kept; but each one knows how deep it lies.
    bool operator()(int depth, Event event, const nlohmann::json& value) {
        names_.resize(std::max(names_.size(), std::size_t(depth) + 1));
        // The outermost object starts at depth 0 and its names come at depth 1, hence the minus
        // one below. Clearing here lets two neighbouring objects both have an "id".
        if (event == Event::object_start) names_[std::size_t(depth)].clear();
        if (event == Event::key && !names_[std::size_t(depth) - 1].insert(value.get<std::string>()).second)
            throw Refused(file_, "", fmt::format("{} is given twice", value.dump()));
        return false;  // Nothing is kept, so large tables are quick as well.
    }

private:
    const fs::path file_;
    std::vector<std::set<std::string>> names_;  // Of the objects around this place.
};

}  // namespace

std::string ReadJson(const fs::path& file) {
    const std::string text = ReadFile(file);
    try {
        // Passed by reference, since the parser would otherwise work on a copy of the check.
        NameCheck check(file);
        (void)nlohmann::json::parse(text, std::ref(check), true, true);
    } catch (const nlohmann::json::parse_error& error) {
        const std::string_view what = error.what();
        // Cuts off the library's tag in brackets and keeps the words behind it.
        throw Refused(file, "", what.substr(what.find("] ") + 2));
    }
    return WithoutComments(text);
}

std::string Digest(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_sha256(), nullptr);
    std::string text;
    // Two digits for each byte, so 10 becomes "0a" and SHA-256 gives 64 characters.
    for (unsigned i = 0; i < length; ++i) text += fmt::format("{:02x}", digest[i]);
    return text;
}

}  // namespace packer
