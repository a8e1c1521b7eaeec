#pragma once

#include <string>

class Image;
class SceneObject;
struct ResData;
struct Sprite;

// Puts sprites into images, whose names come from tables and callers. An empty name takes the picture away;
// a sprite that isn't there leaves the one before. Missing images are overlooked.
class UIUtils {
public:
    // By atlas and name in one: "UICommonAtlas/icon_coin".
    static void SetImage(Image* img, const std::string& name);
    static void SetImage(SceneObject* go, const std::string& name);
    static void SetImage(Image* img, const Sprite* sprite);
    static void SetImage(SceneObject* go, const Sprite* icon);
    static void SetAtlasImage(Image* img, const std::string& atlasName, const std::string& name);
    // What the player gets or may get, whatever it is: its own picture, or the usual one.
    static void ShowPicture(Image* img, const ResData& present);

    // Of the looks that an object has, its children "1", "2" and so on, only this one is seen. So a window
    // dresses for a season, or for an event.
    static void ShowLook(const SceneObject* group, int look);
};
