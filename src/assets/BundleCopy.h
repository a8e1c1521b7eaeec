#pragma once

#include <cstdint>
#include <fstream>
#include <functional>
#include <optional>
#include <string>
#include <system_error>
#include <vector>

#include "engine/data/FileWriter.h"

// Bundles on their way from one folder to another. Each becomes a file of its own: whatever happens to one in
// the player's folder, the installed game stays whole. They are copied a part at a time, so that the picture
// keeps moving meanwhile.
class BundleCopy {
public:
    using OnError = std::function<void(const std::string& fileName, std::error_code error)>;

    // Names have no ending.
    BundleCopy(std::string from, std::string to, std::vector<std::string> fileNames, OnError onError);

    // Copies on, about so many bytes; false when all files have ended.
    bool Advance(std::size_t bytes);

    std::uintmax_t Size() const { return size_; }  // Of all files together.
    std::uintmax_t Done() const { return done_; }

private:
    std::string Source() const { return from_ + "/" + fileNames_[current_] + ".ab"; }
    std::string Target() const { return to_ + "/" + fileNames_[current_] + ".ab"; }
    void Open();
    void Close();
    std::size_t CopyPart(std::size_t bytes);

    const std::string from_, to_;
    const std::vector<std::string> fileNames_;
    const OnError onError_;
    std::uintmax_t size_ = 0, done_ = 0;
    std::size_t current_ = 0;
    std::ifstream source_;
    std::optional<FileWriter> target_;  // Of the current file, once it is open.
    std::vector<char> part_;            // Most files are small, and room for each part would take longer.
};
