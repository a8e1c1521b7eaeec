/*
 * Writes the new bytes beside a file and renames them over the old one. The constructor opens the
 * side file, Write or Clone fills it, and Finish or FinishSoon puts it into place. handle_ holds
 * the state they share: while it is open, the destructor removes the side file, and once
 * FinishSoon has set it to -1 nothing more can be written.
 */
#include "engine/data/FileWriter.h"

#include <fcntl.h>
#include <linux/fs.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <cerrno>
#include <utility>

FileWriter::FileWriter(std::filesystem::path file)
    : file_(std::move(file)), beside_(file_.string() + ".new") {
    std::filesystem::create_directories(file_.parent_path());
    handle_ = open(beside_.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    Check(handle_ >= 0);
}

FileWriter::~FileWriter() {
    if (handle_ < 0) return;
    close(handle_);
    unlink(beside_.c_str());
}

void FileWriter::Write(std::string_view bytes) {
    // write may take fewer bytes than it is given, so the rest is tried again, as is a call that a
    // signal broke off.
    while (!bytes.empty()) {
        const ssize_t written = write(handle_, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        Check(written >= 0);
        bytes.remove_prefix(std::size_t(written));
    }
}

bool FileWriter::Clone(const std::filesystem::path& source) {
    const int from = open(source.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isDone = from >= 0 && ioctl(handle_, FICLONE, from) == 0;
    if (from >= 0) close(from);
    return isDone;
}

void FileWriter::Finish() {
    // A name must never lead to bytes that a power cut takes back.
    Check(fsync(handle_) == 0);
    FinishSoon();
}

void FileWriter::FinishSoon() {
    // When this throws, the handle is still open, so the destructor removes the side file.
    std::filesystem::rename(beside_, file_);
    close(std::exchange(handle_, -1));
}

void FileWriter::Settle(const std::filesystem::path& file) {
    const int handle = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isDone = handle >= 0 && fsync(handle) == 0;
    // Taken before close, which may change errno.
    const std::error_code error(errno, std::generic_category());
    if (handle >= 0) close(handle);
    if (!isDone) throw std::filesystem::filesystem_error("can't be written", file, error);
}

void FileWriter::Replace(const std::filesystem::path& file, std::string_view bytes) {
    FileWriter writer(file);
    writer.Write(bytes);
    writer.Finish();
}

void FileWriter::Check(bool isDone) const {
    const int error = errno;
    if (!isDone)
        throw std::filesystem::filesystem_error("can't be written", file_,
                                                std::error_code(error, std::generic_category()));
}
