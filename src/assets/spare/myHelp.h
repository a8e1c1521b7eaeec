#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/objects/Geometry.h"
#include "util/DateTime.h"

class SceneObject;

// Odds and ends for tools and trials: copies of objects, directions on the ground (x and z), plain files.
class myHelp {
public:
    // A copy below the parent, in this place and size; none, with an error line, when one of the two is
    // missing.
    static SceneObject* CloneAndSetParent(const SceneObject* target, SceneObject* parent);
    static SceneObject* CloneAndSetParent(const SceneObject* target, SceneObject* parent, Vec3 position,
                                          float degrees, Vec3 scale);
    static SceneObject& createSceneObject(const std::string& name, SceneObject& parent);
    static SceneObject* GetChildObjWithName(const SceneObject& parent, const std::string& name);
    static void ClearChildsImmediate(SceneObject* object);
    static void DelAllChild(SceneObject& object) { ClearChildsImmediate(&object); }

    // The line from one point to another: clockwise from the z axis, in radians and in degrees, and from the
    // x axis in degrees.
    static float angleAB(Vec3 from, Vec3 to);
    static float GetAngleY(Vec3 from, Vec3 to);
    static float GetAngle(Vec3 from, Vec3 to);
    static Vec2 Vec3ToVec2(Vec3 point) { return {point.x, point.z}; }
    static Vec3 Vec2ToVec3(Vec2 point) { return {point.x, 0, point.y}; }

    static std::string SplitString(const std::string& text, int part);  // Parts between "_".
    static int StrToInt(const std::string& text);
    template <class T>
    static void SetJsonStrToObj(const std::string& text, T& object) {
        if (!text.empty()) Json::Read(text, &object, TypeOf<T>());
    }

    // Empties a folder and keeps it; what can't be deleted is an error line.
    static void DelectDir(const std::filesystem::path& folder);
    // Writes a text with a line end, below its name in small letters.
    static void CreateFile(const std::filesystem::path& folder, const std::string& name,
                           const std::string& text);
    static std::string ReadTxt(const std::filesystem::path& file);  // Without line ends.
    // Files below a folder, subfolders included; folders directly in it; the first file of a name.
    static std::vector<std::filesystem::path> GetAllFile(const std::filesystem::path& folder);
    static std::vector<std::filesystem::path> GetAllDirectory(const std::filesystem::path& folder);
    static std::filesystem::path FindAndGetFilePath(const std::string& name,
                                                    const std::filesystem::path& folder);
    // Where a file of the starter pack lies in it.
    static std::string GetAssetRelativePathFormFullPath(const std::string& fullPath);

    // Each item once, where it first stood.
    template <class Item>
    static std::vector<Item> ClearRepetition(const std::vector<Item>& items) {
        std::vector<Item> once;
        for (const Item& item : items)
            if (std::find(once.begin(), once.end(), item) == once.end()) once.push_back(item);
        return once;
    }

    static DateTime UnixTimeToDateTime(std::int64_t milliseconds);
    static std::string TimeSpanToString(std::int64_t milliseconds);  // Hours and minutes: "25:01".
};
