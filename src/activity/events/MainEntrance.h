#pragma once

#include <string>

#include "engine/objects/Callback.h"

class Activity;
class SceneObject;

// Lets a button of the main screen do this and nothing else. That screen hands its buttons out again and
// again.
void BindMainButton(SceneObject* button, Callback<> action);

// The entrance of an event on the main screen: its button, and the time that is left.
class MainEntrance : public Object {
public:
    // `clock` is the label below the button that counts down.
    MainEntrance(const Activity& event, std::string clock) : event_(event), clock_(std::move(clock)) {}

    void Bind(SceneObject& button, Callback<> enter);
    void UnBind() { button_ = nullptr; }
    void Update(float deltaTime);
    void Hide();

private:
    void ShowTime() const;

    const Activity& event_;
    const std::string clock_;
    Ref<SceneObject> button_;
    float passed_ = 0;  // Seconds since it last showed the time.
};
