#include "assets/BundleCopy.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>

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
            bytes -= CopyPart(std::min(bytes, partSize));
        } catch (const std::filesystem::filesystem_error& error) {
            target_.reset();
            onError_(fileNames_[current_++], error.code());
        }
    }
    return current_ < fileNames_.size();
}

// The new name is given beside the old file, which it then replaces. That does nothing when both are the
// same.
bool BundleCopy::Link() {
    const std::string beside = Target() + ".link";
    std::error_code error, ignored;
    std::filesystem::create_directories(std::filesystem::path(beside).parent_path(), ignored);
    std::filesystem::remove(beside, ignored);
    std::filesystem::create_hard_link(Source(), beside, error);
    if (!error) std::filesystem::rename(beside, Target(), error);
    std::filesystem::remove(beside, ignored);
    return !error;
}

// The next bytes of the current file; behind its end the next file's turn comes.
std::size_t BundleCopy::CopyPart(std::size_t bytes) {
    if (!target_) {
        if (Link()) {
            done_ += SizeOf(Source());
            ++current_;
            return 0;
        }
        errno = 0;
        source_ = std::ifstream(Source(), std::ios::binary);
        if (!source_)
            throw std::filesystem::filesystem_error("can't be read", Source(),
                                                    std::error_code(errno, std::generic_category()));
        target_.emplace(Target());
    }
    source_.read(part_.data(), std::streamsize(bytes));
    const auto read = std::size_t(source_.gcount());
    if (source_.bad())
        throw std::filesystem::filesystem_error("can't be read", Source(),
                                                std::make_error_code(std::errc::io_error));
    target_->Write({part_.data(), read});
    done_ += read;
    if (read < bytes) {
        target_->Finish();
        target_.reset();
        ++current_;
    }
    return read;
}
