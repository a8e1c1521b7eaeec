#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

// A library of bundles that several games share: it has servers and folders of its own, and is used as it was
// at one commit. A version file lists those that its bundles come from.
struct ResPublicLibraryCommit {
    std::string CustomName;  // Bundles name their library by it.
    std::string Res_Server_URL_Release, Res_Server_URL_Beta;
    std::string Commit;
    FIELDS(ResPublicLibraryCommit, CustomName, Res_Server_URL_Release, Res_Server_URL_Beta, Commit)

    // The address of the folder that holds the library's bundles.
    std::string GetResServerURL(bool forceBeta = false) const;
    std::string GetVersionFileUrl(bool forceBeta = false) const;

private:
    std::string BaseAddress(bool forceBeta) const;
};

// The libraries as the settings list them, for each system that the game is built for.
struct ResPublicLibraryController {
    static constexpr const char* AssetConfigPath = "Settings/ResPublicLibraryController";

    std::vector<ResPublicLibraryCommit> Commit_Android, Commit_iOS, Commit_Mac, Commit_Win;
    FIELDS(ResPublicLibraryController, Commit_Android, Commit_iOS, Commit_Mac, Commit_Win)

    static const ResPublicLibraryController& Instance();
};
