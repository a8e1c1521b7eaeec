#pragma once

#include <span>
#include <string>
#include <string_view>

// Where and how one kind of request goes. Both ends read the same table: the game finds the row by the
// request's name, the server by path and method.
struct APIEntry {
    std::string_view request;  // "CLogin". What answers it is called "SLogin".
    std::string_view method;   // What the server is to do, told in "x-method". HTTP itself always posts.
    std::string_view uri;
    int timeout = 10;                   // Seconds.
    bool gzip = false;                  // Whether a large body is packed.
    bool ignoreAuth = false;            // Whether it goes out without a login.
    std::string_view scheme = "https";  // "ws" and "wss" take the channel while it is open.
    std::string_view set = {};          // The part of the table that can be left out by its name.

    std::string Answer() const { return "S" + std::string(request.substr(1)); }
};

// All requests that the game's server knows.
class APIConfig {
public:
    static std::span<const APIEntry> APIEntries();
    // The route of a request, by the name of its type; none when it has none. `set` is the setting
    // "API_Config_Class_Name": of the rows that belong to a set it leaves only this one. Empty: all.
    static const APIEntry* Find(std::string_view request, std::string_view set = {});
};
