/*
 * Helps with scene objects, angles, files and times; the helpers keep no state between calls. The
 * angles are worked out from the x and z axes. Files and folders are listed through EntriesOf,
 * which sorts them, so that a search among files of the same name finds the same one each time.
 */
#include "assets/spare/myHelp.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <fstream>
#include <numbers>

#include "assets/FilePathTools.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "network/TavikUtils.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

namespace {

constexpr float degrees = 180 / std::numbers::pi_v<float>;

// In the order of their names; none, with an error line, when there is no such folder.
std::vector<std::filesystem::directory_entry> EntriesOf(const std::filesystem::path& folder) {
    // With an error code a missing folder gives an empty walk instead of an exception. The entries
    // are sorted below because the system promises no order.
    std::error_code missing;
    std::vector<std::filesystem::directory_entry> entries;
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing)) entries.push_back(entry);
    if (missing) DebugUtil::LogError("{0}: no such folder", folder.string());
    std::ranges::sort(entries);
    return entries;
}

// A link may lead back to where it lies.
bool IsFolder(const std::filesystem::directory_entry& entry) {
    // The first test follows links, so a link to a folder needs the second one; without it
    // GetAllFile could go round in circles.
    return entry.is_directory() && !entry.is_symlink();
}

// What desktops and editors leave beside the files.
bool IsOfTheSystem(const std::filesystem::path& file) {
    const std::string name = file.filename().string();
    return name.find(".DS_Store") != name.npos || name.find(".meta") != name.npos;
}

}  // namespace

SceneObject* myHelp::CloneAndSetParent(const SceneObject* target, SceneObject* parent) {
    if (!target) DebugUtil::LogError("there is nothing to clone");
    if (!parent) DebugUtil::LogError("the clone would have no parent");
    return target && parent ? &target->Clone(parent) : nullptr;
}

SceneObject* myHelp::CloneAndSetParent(const SceneObject* target, SceneObject* parent, Vec3 position,
                                       float degrees, Vec3 scale) {
    SceneObject* clone = CloneAndSetParent(target, parent);
    if (!clone) return nullptr;
    clone->SetLocalPosition(position);
    // Here degrees is the parameter, which hides the constant of that name above.
    clone->SetTurn(degrees);
    clone->SetScale(scale);
    return clone;
}

SceneObject& myHelp::createSceneObject(const std::string& name, SceneObject& parent) {
    return SceneObject::Make(name, &parent);
}

SceneObject* myHelp::GetChildObjWithName(const SceneObject& parent, const std::string& name) {
    for (const auto& child : parent.Children())
        if (child->name == name) return child.get();
    return nullptr;
}

void myHelp::ClearChildsImmediate(SceneObject* object) {
    if (object) object->DestroyChildren();
}

float myHelp::angleAB(Vec3 from, Vec3 to) {
    // In radians from the z axis: a target one step along x gives pi/2, one step the other way 2
    // pi - pi/2 = 3/2 pi. The points must differ, or this divides by zero.
    const float angle = std::acos((to.z - from.z) / (to - from).Length());
    return to.x < from.x ? 2 * std::numbers::pi_v<float> - angle : angle;
}

float myHelp::GetAngleY(Vec3 from, Vec3 to) {
    if (from.z == to.z) return 90;
    // The arctangent covers only half a circle, so the rest is added: steps of x 1, z 1 give 45; x
    // 1, z -1 give -45 + 180 = 135; x -1, z 1 give -45 + 360 = 315.
    const float angle = std::atan((to.x - from.x) / (to.z - from.z)) * degrees;
    if (from.z > to.z) return angle + 180;
    return to.x <= from.x ? angle + 360 : angle;
}

float myHelp::GetAngle(Vec3 from, Vec3 to) {
    const float x = to.x - from.x, z = to.z - from.z;
    if (x == 0) return z >= 0 ? 0 : 180;
    // Measured from the x axis, unlike GetAngleY: steps of x -1, z 1 give -45 + 180 = 135.
    return std::atan(z / x) * degrees + (x > 0 ? 0 : 180);
}

std::string myHelp::SplitString(const std::string& text, int part) {
    // Part 1 of "room_12_a" is "12". A part that isn't there throws std::out_of_range, and so does
    // a negative one, since it becomes a huge index.
    return StringUtils::Split(text, '_').at(std::size_t(part));
}

int myHelp::StrToInt(const std::string& text) { return StringUtils::StringToInt(text); }

void myHelp::DelectDir(const std::filesystem::path& folder) {
    try {
        // The folder itself stays. The first failure ends the loop, so later entries may be left.
        for (const auto& entry : std::filesystem::directory_iterator(folder)) remove_all(entry.path());
    } catch (const std::filesystem::filesystem_error& error) {
        TavikUtils::LogError(error, "a folder can't be emptied");
    }
}

void myHelp::CreateFile(const std::filesystem::path& folder, const std::string& name,
                        const std::string& text) {
    std::string fileName;
    // Lowers the file's name but not the folder's, so FindAndGetFilePath, which compares exact
    // names, must be asked for the lower-case one. The cast is needed because tolower isn't
    // defined for negative chars.
    for (const char c : name) fileName += char(std::tolower(static_cast<unsigned char>(c)));
    create_directories(folder);
    std::ofstream(folder / fileName, std::ios::binary) << text << "\n";
}

std::string myHelp::ReadTxt(const std::filesystem::path& file) {
    std::ifstream stream(file);
    std::string text;
    // Lines are joined without their breaks: "a\r\nb\n" becomes "ab". A file that can't be opened
    // gives an empty text.
    for (std::string line; std::getline(stream, line);) {
        if (line.ends_with('\r')) line.pop_back();
        text += line;
    }
    return text;
}

// What lies directly in the folder comes first, so that it is found before others of its name.
std::vector<std::filesystem::path> myHelp::GetAllFile(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    const auto entries = EntriesOf(folder);
    for (const auto& entry : entries)
        if (entry.is_regular_file() && !IsOfTheSystem(entry.path())) files.push_back(entry.path());
    for (const auto& entry : entries) {
        if (!IsFolder(entry)) continue;
        const auto below = GetAllFile(entry.path());
        files.insert(files.end(), below.begin(), below.end());
    }
    return files;
}

std::vector<std::filesystem::path> myHelp::GetAllDirectory(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> folders;
    for (const auto& entry : EntriesOf(folder))
        if (IsFolder(entry)) folders.push_back(entry.path());
    return folders;
}

std::filesystem::path myHelp::FindAndGetFilePath(const std::string& name,
                                                 const std::filesystem::path& folder) {
    for (const auto& file : GetAllFile(folder))
        if (file.filename() == name) return file;
    return {};
}

std::string myHelp::GetAssetRelativePathFormFullPath(const std::string& fullPath) {
    const std::string pack = FilePathTools::NormalizeDirectory(Program::Started().content.string());
    return FilePathTools::ReplaceFirst(FilePathTools::NormalizePath(fullPath), pack, "");
}

DateTime myHelp::UnixTimeToDateTime(std::int64_t milliseconds) {
    return DateTime::FromMilliseconds(0).ToLocal().AddMilliseconds(milliseconds);
}

std::string myHelp::TimeSpanToString(std::int64_t milliseconds) {
    // Hours run on past a day and seconds are dropped: 90059000 gives "25:00".
    return fmt::format("{:02}:{:02}", milliseconds / 3600000, milliseconds / 60000 % 60);
}
