#pragma once

#include <filesystem>
#include <string_view>

// Replaces a file as a whole: until Finish, what is written lies beside it with the ending ".new". Whenever
// the program dies or the disk is full, the old file is still there, complete; a half-written one never takes
// its place. Every operation throws a std::filesystem::filesystem_error when it can't be done.
class FileWriter {
public:
    // Makes the folder if needed.
    explicit FileWriter(std::filesystem::path file);
    ~FileWriter();  // Without Finish nothing has changed.
    FileWriter(const FileWriter&) = delete;

    void Write(std::string_view bytes);
    // Takes over the whole of another file, where the file system can have both share their room until one of
    // them changes. Else false, and nothing is written.
    bool Clone(const std::filesystem::path& source);
    // Puts the new file into place, once it has reached the disk.
    void Finish();
    // Skips that wait, for what can be had again: a power cut may leave the file damaged.
    void FinishSoon();

    // Replaces a file with these bytes, in one call.
    static void Replace(const std::filesystem::path& file, std::string_view bytes);
    // Waits until a file that was written otherwise has reached the disk.
    static void Settle(const std::filesystem::path& file);

private:
    void Check(bool isDone) const;

    const std::filesystem::path file_, beside_;
    int handle_ = -1;
};
