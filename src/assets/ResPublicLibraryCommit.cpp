#include "assets/formats/ResPublicLibraryCommit.h"

#include "assets/FilePathTools.h"
#include "config/ConfigurationController.h"
#include "engine/data/Settings.h"

std::string ResPublicLibraryCommit::BaseAddress(bool forceBeta) const {
    const bool isRelease = ConfigurationController::Instance().version == VersionStatus::RELEASE;
    const std::string& server = forceBeta || !isRelease ? Res_Server_URL_Beta : Res_Server_URL_Release;
    return server + "/" + FilePathTools::targetName + "/" + Commit;
}

std::string ResPublicLibraryCommit::GetResServerURL(bool forceBeta) const {
    return BaseAddress(forceBeta) + "/v10000_0_1";
}

std::string ResPublicLibraryCommit::GetVersionFileUrl(bool forceBeta) const {
    return BaseAddress(forceBeta) + "/Version.10000.txt";
}

const ResPublicLibraryController& ResPublicLibraryController::Instance() {
    static const auto instance = Settings::Read<ResPublicLibraryController>(AssetConfigPath);
    return instance;
}
