/*
 * Builds the address of a library's version file, and reads the library settings once, at their
 * first use.
 */
#include "assets/formats/ResPublicLibraryCommit.h"

#include "engine/data/Settings.h"

std::string ResPublicLibraryCommit::GetVersionFileUrl(bool forceBeta) const {
    return BaseAddress(forceBeta) + "/Version.10000.txt";
}

const ResPublicLibraryController& ResPublicLibraryController::Instance() {
    static const auto instance = Settings::Read<ResPublicLibraryController>(AssetConfigPath);
    return instance;
}
