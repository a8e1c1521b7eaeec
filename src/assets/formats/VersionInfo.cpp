/*
 * Reads version files into groups of bundle entries, merges groups and looks entries up. Parse()
 * drops entries with unsuitable names and trims digests before anybody sees the result. The
 * lookups go through Find() or FindBundle() and return pointers into the catalogue, or copies of
 * single values. Depending on the method, a miss is silent or leaves an error line.
 */
#include "assets/formats/VersionInfo.h"

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/system/Log.h"

namespace {

// The pointer leads into the map itself, so it must not be used after the map has changed or gone.
template <class T>
const T* FindIn(const OrderedMap<T>& map, const std::string& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// Whoever writes them by hand leaves blanks around them.
void Strip(std::string& digest) {
    constexpr const char* blanks = " \t\r\n";
    // Trimming the end first also covers text of nothing but blanks: npos + 1 is 0, so everything
    // is erased. " ab \n" becomes " ab" here and "ab" below.
    digest.erase(digest.find_last_not_of(blanks) + 1);
    digest.erase(0, digest.find_first_not_of(blanks));
}

// Keys decide which files are opened, written and deleted.
void LeaveOutUnsafe(OrderedMap<AssetBundleInfo>& bundles) {
    OrderedMap<AssetBundleInfo> safe;
    for (const auto& [key, info] : bundles) {
        // An empty name is accepted, but the key must pass the check in every case.
        const std::string& name = info.AssetBundleName;
        if (Resources::IsSafePath(key) && (name.empty() || Resources::IsSafePath(name)))
            safe[key] = info;
        else
            Log::Error("version file: bundle \"" + key + "\" is left out: its name leads out of the folder");
    }
    // Entries are gathered in a second map, so nothing is erased while the loop runs. When none
    // was dropped, the original stays untouched.
    if (safe.size() < bundles.size()) bundles = std::move(safe);
}

}  // namespace

const AssetBundleInfo* VersionItemInfo::Find(const std::string& key) const {
    return FindIn(AssetBundles, key);
}

void VersionItemInfo::Add(const std::string& key, const AssetBundleInfo& info) {
    if (!AssetBundles.insert({key, info}).second)
        Log::Info("AssetBundle重名, two bundles of one name:" + key);
}

std::optional<VersionInfo> VersionInfo::Parse(std::string_view text) {
    try {
        auto version = Json::Read<VersionInfo>(text);
        for (auto group = version.ResGroups.begin(); group != version.ResGroups.end(); ++group) {
            auto& bundles = group.value().AssetBundles;
            // Comes before the loop below because it may replace the map's content, which would
            // leave that loop's iterators invalid.
            LeaveOutUnsafe(bundles);
            for (auto bundle = bundles.begin(); bundle != bundles.end(); ++bundle) {
                // AssetUtils::HasMd5 compares exactly, so a single blank left here would make the
                // digest fit no file.
                Strip(bundle.value().Md5);
                Strip(bundle.value().HashString);
            }
        }
        return version;
    } catch (const JsonError& error) {
        Log::Warning(std::string("version file: ") + error.what());
        return {};
    }
}

std::string VersionInfo::Text() const { return Json::Write(*this, {.emptyTextIsNull = true}); }

void VersionInfo::Add(const std::string& groupName, const VersionItemInfo& group) {
    if (!ResGroups.insert({groupName, group}).second)
        Log::Info("资源组重名, two groups of one name:" + groupName);
}

// A group that is there already keeps its own Version and UpdateWholeGroup, and entries that the
// new group lacks stay. Refreshing a, b with b, c leaves the old a, the new b and c.
void VersionInfo::Refresh(const std::string& groupName, const VersionItemInfo& group) {
    if (ResGroups.insert({groupName, group}).second) return;
    for (const auto& [key, info] : group.AssetBundles) ResGroups[groupName].Refresh(key, info);
}

const VersionItemInfo* VersionInfo::GetVersionItemInfo(const std::string& groupName) const {
    return FindIn(ResGroups, groupName);
}

// Groups are asked in the map's order, so when two hold the same key, the earlier one answers.
const AssetBundleInfo* VersionInfo::FindBundle(const std::string& key) const {
    for (const auto& [name, group] : ResGroups)
        if (const AssetBundleInfo* info = group.Find(key)) return info;
    return nullptr;
}

// A key that stands in two groups appears twice in the list.
std::vector<std::string> VersionInfo::GetAllBundles() const {
    std::vector<std::string> keys;
    for (const auto& [name, group] : ResGroups)
        for (const auto& [key, info] : group.AssetBundles) keys.push_back(key);
    return keys;
}

// An unknown group gives an empty list, just as a group without bundles does.
std::vector<std::string> VersionInfo::GetAssetBundlesByKey(const std::string& groupName) const {
    std::vector<std::string> keys;
    if (const VersionItemInfo* group = GetVersionItemInfo(groupName))
        for (const auto& [key, info] : group->AssetBundles) keys.push_back(key);
    return keys;
}

std::string VersionInfo::GetAssetBundleByKeyAndName(const std::string& groupName,
                                                    const std::string& key) const {
    const VersionItemInfo* group = GetVersionItemInfo(groupName);
    const AssetBundleInfo* info = group ? group->Find(key) : nullptr;
    return info ? info->AssetBundleName : "";
}

// The log line tells the two kinds of miss apart: "error:" for an unknown group or an empty key,
// "error2:" for a known group without this key, as in "GetAssetBundleMd5
// error2:UI->configs/home.ab".
const AssetBundleInfo* VersionInfo::FindOrLog(const char* operation, const std::string& groupName,
                                              const std::string& key) const {
    const VersionItemInfo* group = GetVersionItemInfo(groupName);
    const AssetBundleInfo* info = group && !key.empty() ? group->Find(key) : nullptr;
    if (!info)
        Log::Error(std::string(operation) + (group && !key.empty() ? " error2:" : " error:") + groupName +
                   "->" + key);
    return info;
}

std::string VersionInfo::GetAssetBundleHash(const std::string& groupName, const std::string& key) const {
    const AssetBundleInfo* info = FindOrLog("GetAssetBundleHash", groupName, key);
    return info ? info->HashString : "";
}

std::string VersionInfo::GetAssetBundleMd5(const std::string& groupName, const std::string& key) const {
    const AssetBundleInfo* info = FindOrLog("GetAssetBundleMd5", groupName, key);
    return info ? info->Md5 : "";
}

// False means either one of the game's own bundles or an unknown key; nothing is logged to tell
// them apart.
bool VersionInfo::GetAssetBundleFromOutside(const std::string& key) const {
    const AssetBundleInfo* info = FindBundle(key);
    return info && info->FromOutside;
}

// A found entry may hold an empty name too, so the error line is what marks an unknown key.
std::string VersionInfo::GetAssetBundleNameOutside(const std::string& key) const {
    if (const AssetBundleInfo* info = FindBundle(key)) return info->AssetBundleNameOutside;
    Log::Error("can not find : " + key + " in GetAssetBundleNameOutside");
    return {};
}
