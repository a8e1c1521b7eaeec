/*
 * Changes the settings in one locked step: read the file, let the caller change the JSON, replace
 * the file. Because the lock spans all of it, servers that write at the same time don't lose each
 * other's entries.
 */
#include "PlayersSettings.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>

#include "engine/data/FileWriter.h"

namespace {

// Nobody else has the folder's lock while this exists.
class Lock {
public:
    explicit Lock(const std::filesystem::path& folder)
        : handle_(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        flock(handle_, LOCK_EX);
    }
    // Closing the handle also gives up the lock, even when the caller's change throws.
    ~Lock() { close(handle_); }
    Lock(const Lock&) = delete;

private:
    const int handle_;
};

}  // namespace

PlayersSettings::Json PlayersSettings::Change(const std::filesystem::path& folder,
                                              const std::function<void(Json&)>& change) {
    // Secrets and tokens lie there.
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    // The folder is locked and not the file, because the file itself gets replaced.
    const Lock lock(folder);
    const std::filesystem::path file = folder / "settings.json";
    Json settings = Json::object();
    try {
        // A missing file counts as an empty object. Comments in it are accepted, but don't survive
        // the writing.
        if (std::ifstream stream(file); stream) settings = Json::parse(stream, nullptr, true, true);
    } catch (const Json::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
    change(settings);
    FileWriter::Replace(file, settings.dump(4) + '\n');
    return settings;
}
