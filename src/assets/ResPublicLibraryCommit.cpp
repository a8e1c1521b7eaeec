/*
 * Joins server, target folder and commit, so that the commit "c1" gives an address ending in
 * "/android/c1/v10000_0_1".
 */
#include "assets/formats/ResPublicLibraryCommit.h"

#include "assets/FilePathTools.h"
#include "config/ConfigurationController.h"

std::string ResPublicLibraryCommit::BaseAddress(bool forceBeta) const {
    const bool isRelease = ConfigurationController::Instance().version == VersionStatus::RELEASE;
    // Unless the configured version is RELEASE, forceBeta makes no difference.
    const std::string& server = forceBeta || !isRelease ? Res_Server_URL_Beta : Res_Server_URL_Release;
    return server + "/" + FilePathTools::targetName + "/" + Commit;
}

std::string ResPublicLibraryCommit::GetResServerURL(bool forceBeta) const {
    return BaseAddress(forceBeta) + "/v10000_0_1";
}
