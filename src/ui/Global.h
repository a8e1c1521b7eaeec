#pragma once

class SceneObject;

class Global {
public:
    // Puts the player's language into every plain label of a window whose text is a key.
    static void SetLocal(const SceneObject& obj);
};
