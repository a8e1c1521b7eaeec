/*
 * Holds one set of bundle settings for the program and answers questions about the folders listed
 * in its groups. Instance() reads the settings on the first call and hands out the same object
 * until Forget() drops it. The group queries scan Paths from front to back, and those that look
 * for a bundle turn the folder into its key with BundleKey first.
 */
#include "assets/formats/AssetConfigController.h"

#include <algorithm>
#include <optional>
#include <set>

#include "assets/formats/BundleKey.h"
#include "engine/data/Settings.h"

namespace {

std::optional<AssetConfigController> instance;

}  // namespace

AssetConfigController& AssetConfigController::Instance() {
    if (!instance) instance = Settings::Read<AssetConfigController>(AssetConfigPath);
    return *instance;
}

// Ends the life of the object behind earlier Instance() results, so fetch the reference again
// afterwards.
void AssetConfigController::Forget() { instance.reset(); }

// With inside true the test keeps entries whose FromOutside is false, and the other way round.
// "Configs/Home" comes out as "configs/home", without the ".ab" of a key.
std::vector<std::string> BundleGroup::GetInInitialPacketPaths(bool inside) const {
    std::vector<std::string> paths;
    for (const BundleState& state : Paths)
        if (state.InInitialPacket && state.FromOutside != inside)
            paths.push_back(BundleKey::NormalizePath(state.Path));
    return paths;
}

std::vector<std::string> BundleGroup::GetBundlePaths(bool inside) const {
    std::vector<std::string> paths;
    for (const BundleState& state : Paths)
        if (state.FromOutside != inside) paths.push_back(state.Path);
    return paths;
}

// The key must already be in normal form: "configs/home.ab" finds the path "Configs/Home", but
// "Configs/Home" finds nothing. An unknown key gives false.
bool BundleGroup::IsInInitialPacket(std::string_view bundleKey) const {
    const auto state = std::ranges::find_if(
        Paths, [&](const BundleState& state) { return BundleKey::OfFolder(state.Path) == bundleKey; });
    return state != Paths.end() && state->InInitialPacket;
}

std::vector<BundleState> BundleGroup::GetOutsideBundles() const {
    std::vector<BundleState> states = Paths;
    std::erase_if(states, [](const BundleState& state) { return !state.FromOutside; });
    return states;
}

std::vector<BundleState> BundleGroup::GetInInitialPacketOutsideBundles() const {
    std::vector<BundleState> states = GetOutsideBundles();
    std::erase_if(states, [](const BundleState& state) { return !state.InInitialPacket; });
    return states;
}

// The result points into Paths, so it must not be kept past a change to that vector.
const BundleState* BundleGroup::GetBundleByPathOutside(std::string_view bundleKey) const {
    const auto state = std::ranges::find_if(
        Paths, [&](const BundleState& state) { return BundleKey::OfFolder(state.PathOutside) == bundleKey; });
    return state == Paths.end() ? nullptr : &*state;
}

// One set serves all groups, so a path repeated in another group counts too. The search stops at
// the first insert that finds its path taken; spelling is compared exactly.
bool AssetConfigController::IsPathsNoRepetition() const {
    std::set<std::string> paths;
    return std::ranges::all_of(Groups, [&](const BundleGroup& group) {
        return std::ranges::all_of(group.Paths,
                                   [&](const BundleState& state) { return paths.insert(state.Path).second; });
    });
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
