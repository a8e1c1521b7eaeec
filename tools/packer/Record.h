#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <string>

namespace packer {

// What the packer remembers of its last run in a folder: which files it made there, how large they are, and
// from what. It is kept in the file ".packed" beside them.
class Record {
public:
    explicit Record(std::filesystem::path folder);

    // Whether everything is as the last complete run left it.
    bool IsCurrent(const std::string& stamp) const;
    // From here on files change: a run that is cut off leaves no record, and the next one trusts nothing.
    void Open();
    // Whether the files of this source can stay, because their fingerprint is the same and nobody has damaged
    // them; then they do.
    bool Keep(const std::string& source, const std::string& fingerprint);
    // Notes what was made of a source. The files are there already.
    void Add(const std::string& source, const std::string& fingerprint, const std::set<std::string>& files);
    // Writes the record and removes the files that no source gives any more. Without a stamp the next run
    // looks at everything again.
    void Close(const std::string& stamp);

    // The files of this run, each with the source that gave it.
    std::multimap<std::string, std::string> Files() const;

private:
    struct Made {
        std::string from;
        std::map<std::string, std::uintmax_t> files;  // With their sizes.
    };
    void Read();
    bool AreWhole(const Made& made) const;

    const std::filesystem::path folder_, file_;
    std::string stamp_;
    std::map<std::string, Made> before_, now_;
    std::mutex mutex_;
};

}  // namespace packer
