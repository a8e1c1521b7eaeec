#pragma once

#include <string>

// For the tools that make bundles: an empty folder would become none.
class CommonResUtils {
public:
    // Puts "placeholder.txt" into a folder, which is made if it is missing.
    static void AddPlaceholderFile(const std::string& folder);
    // A map has the same number here and at the server.
    static int GetRemoteResMapId(int localId) { return localId; }
    static int GetLocalResMapId(int remoteId) { return remoteId; }
};
