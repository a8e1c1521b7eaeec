#pragma once

#include <string>

#include "deco/story/formats/StoryTable.h"
#include "util/UISceneObjectWrapper.h"

// One side of a scene's stage: who stands there, the plate with his name, and the box with what he says.
class StorySide : public UISceneObjectWrapper {
public:
    // How long its parts take to come and to go, in seconds.
    static constexpr float PortraitTime = 0.3f, NameTime = 0.2f, TextTime = 0.08f;

    // `stage` holds both sides; `name` is "Left" or "Right".
    StorySide(SceneObject* stage, const std::string& name);

    // Nobody is there, and nothing is said.
    void Reset();
    // Somebody stands there in this pose.
    void SetPerson(const StoryNpcDataJson& person, const std::string& pose);
    // What the person says, in the box for words or in that for thoughts.
    void SetLine(const StoryDataConfig& line);

    bool IsOnStage() const;
    void ShowPortrait(bool shown);
    void ShowName(bool shown);
    // An arrow beside the text says that a tap leads on.
    void ShowText(bool shown);
    // Whoever listens stands in the shade.
    void Light(bool lit);

private:
    Ref<SceneObject> portrait_, shownAt_, hiddenAt_, person_;
    Ref<SceneObject> plate_, box_, text_, more_;
    bool isMirrored_;  // Both look to the middle.
};
