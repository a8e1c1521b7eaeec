#pragma once

#include <string>

#include "engine/draw/Label.h"

class BaseEvent;

// The badge on a button that leads to something new: there as long as anything waits, with the number if it
// has a label for it.
class RedPointController : public Component {
public:
    std::string RedPointKey;
    Ref<Label> NumText;
    FIELDS(RedPointController, RedPointKey, NumText)

    // Shows this red dot from now on; templates name theirs in the fields.
    void SetData(const std::string& key, Label* text);

    void Created() override;

private:
    void OnValueChange(const BaseEvent& event);
    void Show(int value);

    int Index_ = -1;
};
