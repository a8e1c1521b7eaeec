/*
 * Copies a list of bundles slice by slice, as far as each call of Advance allows. CopyPart opens
 * the current file when target_ is empty, clones it whole if that works, and otherwise reads and
 * writes one slice; Close then moves on to the next. Errors are thrown as filesystem_error further
 * down and become onError_ calls in Advance, which goes on with the next file.
 */
#include "assets/BundleCopy.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>

#include "assets/FilePathTools.h"
#include "util/Utils.h"

namespace {

constexpr std::size_t partSize = 1 << 20;

std::uintmax_t SizeOf(const std::string& file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    return error ? 0 : size;
}

}  // namespace

BundleCopy::BundleCopy(std::string from, std::string to, std::vector<std::string> fileNames, OnError onError)
    : from_(std::move(from)),
      to_(std::move(to)),
      fileNames_(std::move(fileNames)),
      onError_(std::move(onError)),
      part_(partSize) {
    for (const std::string& name : fileNames_) size_ += SizeOf(from_ + "/" + name + ".ab");
}

bool BundleCopy::Advance(std::size_t bytes) {
    while (bytes > 0 && current_ < fileNames_.size()) {
        try {
            // A clone returns 0 and so costs nothing of the budget; 4 MB otherwise make four
            // slices of 1 MB.
            bytes -= CopyPart(std::min(bytes, partSize));
        } catch (const std::filesystem::filesystem_error& error) {
            // An empty target_ is what makes CopyPart open the next file.
            target_.reset();
            // Smaller ones would still fit, until nothing is left for the player's progress.
            do onError_(fileNames_[current_++], error.code());
            while (Utils::IsDiskFull(error.code()) && current_ < fileNames_.size());
        }
    }
    return current_ < fileNames_.size();
}

void BundleCopy::Open() {
    errno = 0;
    source_ = std::ifstream(Source(), std::ios::binary);
    if (!source_)
        throw std::filesystem::filesystem_error("can't be read", Source(),
                                                std::error_code(errno, std::generic_category()));
    target_.emplace(Target());
}

// Nobody waits until hundreds of files have reached the disk: the next start notices one that hasn't.
void BundleCopy::Close() {
    target_->FinishSoon();
    target_.reset();
    ++current_;
}

// The next bytes of the current file; behind its end the next file's turn comes.
std::size_t BundleCopy::CopyPart(std::size_t bytes) {
    if (!target_) {
        Open();
        if (target_->Clone(Source())) {
            done_ += SizeOf(Source());
            Close();
            return 0;
        }
        if (!FilePathTools::HasRoomFor(SizeOf(Source())))
            throw std::filesystem::filesystem_error("no room", Target(),
                                                    std::make_error_code(std::errc::no_space_on_device));
    }
    source_.read(part_.data(), std::streamsize(bytes));
    const auto read = std::size_t(source_.gcount());
    // Tested before the length, since a broken read is short too and would pass for the file's
    // end.
    if (source_.bad())
        throw std::filesystem::filesystem_error("can't be read", Source(),
                                                std::make_error_code(std::errc::io_error));
    target_->Write({part_.data(), read});
    done_ += read;
    // A short read marks the end. A file of exactly 1 MB, read in full slices, therefore needs a
    // second read, of 0 bytes, before it is closed.
    if (read < bytes) Close();
    return read;
}
