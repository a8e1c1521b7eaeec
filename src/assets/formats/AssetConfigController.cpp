#include "assets/formats/AssetConfigController.h"

#include <optional>

#include "assets/formats/BundleKey.h"
#include "engine/data/Settings.h"

namespace {

std::optional<AssetConfigController> instance;

}  // namespace

AssetConfigController& AssetConfigController::Instance() {
    if (!instance) instance = Settings::Read<AssetConfigController>(AssetConfigPath);
    return *instance;
}

void AssetConfigController::Forget() { instance.reset(); }

std::vector<std::string> BundleGroup::GetInInitialPacketPaths(bool inside) const {
    std::vector<std::string> paths;
    for (const BundleState& state : Paths)
        if (state.InInitialPacket && state.FromOutside != inside)
            paths.push_back(BundleKey::NormalizePath(state.Path));
    return paths;
}

const std::map<GroupEnum, std::string> AssetBundleEnum::GroupNames = {
    {GroupEnum::HomeUI, "UI"},
    {GroupEnum::HomeData, "Data"},
    {GroupEnum::HomeRoom, "Scene"},
    {GroupEnum::Config, "ConfigRes"},
    {GroupEnum::LocalSpriteAtlas, "LocalSpriteAtlas"},
    {GroupEnum::RemoteSpriteAtlas, "RemoteSpriteAtlas"},
    {GroupEnum::TileGameSpriteAtlas, "TileGameSpriteAtlas"},
    {GroupEnum::TileGameCommon, "TileGameCommon"},
    {GroupEnum::Activity, "Activity"},
    {GroupEnum::RoomResBasic, "RoomRes"},
    {GroupEnum::RoomMaterial, "RoomMat"},
    {GroupEnum::RoomLocale, "RoomLocale"},
};
