/*
 * Takes pictures of windows by moving a window and all below it to a layer of their own, which a
 * camera made for that one picture is told to see. Both routines wait a second before the picture,
 * end with a log entry if it comes out empty, and otherwise hand the JPEG bytes to Save.
 * TakeSnapShot works on a window of the UIManager and leaves it open. TakeSnapShotOf loads a
 * template under the root canvas, hides it from the game and destroys it afterwards.
 */
#include "debug/SnapShot.h"

#include <map>

#include "assets/ResourcesManager.h"
#include "engine/data/FileWriter.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "util/DebugUtil.h"

namespace {

// While it lives, an object stands with all below it on a layer that nobody else uses.
class Alone {
public:
    explicit Alone(SceneObject& object) { Move(object); }
    ~Alone() {
        for (const auto& [object, layer] : layers_) object->layer = layer;
    }

private:
    void Move(SceneObject& object) {
        // Each object's own layer is noted before it is changed, as the destructor puts back
        // exactly these. The map holds bare pointers, so nothing of the tree may be destroyed
        // while an Alone lives.
        layers_[&object] = object.layer;
        object.layer = Layers::Number("SnapShot");
        for (const auto& child : object.Children()) Move(*child);
    }

    std::map<SceneObject*, int> layers_;
};

std::string Photograph(SceneObject& window) {
    const Rect area = window.Rectangle()->WorldArea();
    const Vec2 size = window.Rectangle()->Size();
    const Alone alone(window);
    SceneObject& object = SceneObject::Make("ScreenCamera");
    auto& camera = object.Add<Camera>();
    camera.sees = {"SnapShot"};
    camera.background = Colour::Hex(0xFFFFFF);
    // The size of a camera is half the height that it sees: a window 10 world units high needs 5,
    // and then fills the picture from top to bottom.
    camera.size = area.height / 2;
    object.SetPosition({area.Center(), 0});
    const auto picture = camera.Snapshot(int(size.x), int(size.y));
    object.Destroy();
    // An empty string means that there is no picture; both routines test for it.
    return picture ? picture->Read().ToJpeg(50) : "";
}

// Only the camera for pictures sees this layer.
void HideFromGame(SceneObject& object) {
    object.layer = Layers::Number("SnapShot");
    for (const auto& child : object.Children()) HideFromGame(*child);
}

void Save(const std::string& picture, const std::filesystem::path& file) {
    FileWriter::Replace(file, picture);
    DebugUtil::Log("Save UI Shot : {0}", file.string());
}

}  // namespace

Routine TakeSnapShotOf(std::string path, std::filesystem::path file, std::function<void(SceneObject&)> fill,
                       std::function<void(const std::string&)> taken) {
    const Ref<SceneObject> object =
        ResourcesManager::Instance().LoadTemplate(path, &UIRoot::Instance().mRootCanvas->Owner());
    if (!object) co_return;
    Global::SetLocal(*object);
    // This comes before the wait, or the window would be in sight for a second. Photograph then
    // finds this layer as the old one and puts it back, so the window stays hidden until it is
    // destroyed.
    HideFromGame(*object);
    object->GetOrAdd<CanvasGroup>().catchesTouch = false;
    if (fill) fill(*object);
    co_await Seconds(1);  // Windows take a moment to appear.
    // The object may have gone during the wait, so it is asked for again.
    const std::string picture = object ? Photograph(*object) : "";
    if (object) object->Destroy();
    if (picture.empty()) co_return DebugUtil::LogError("There is no picture of {0}", path);
    Save(picture, file);
    if (taken) taken(picture);
}

Routine TakeSnapShot(std::string path, std::filesystem::path file) {
    auto& windows = UIManager::Instance();
    if (!windows.GetOpenedWindowByPath(path)) {
        windows.OpenWindow(path);
        co_await Seconds(1);
    }
    // Looked up only after the wait, so that no pointer has to last through it.
    UIWindow* window = windows.GetOpenedWindowByPath(path);
    const std::string picture = window ? Photograph(window->Owner()) : "";
    if (picture.empty()) co_return DebugUtil::LogError("There is no picture of {0}", path);
    Save(picture, file);
}
