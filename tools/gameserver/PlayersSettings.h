#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>

// What the game is told of its servers: "settings.json" in the server's folder, for the option --settings.
// What somebody has written there by hand stays. Each device has a server of its own and all write this file,
// so it only changes as a whole.
class PlayersSettings {
public:
    using Json = nlohmann::ordered_json;

    // Gives what stands there afterwards. Throws a std::runtime_error when the file can't be read.
    static Json Change(const std::filesystem::path& folder,
                       const std::function<void(Json& settings)>& change);
};
