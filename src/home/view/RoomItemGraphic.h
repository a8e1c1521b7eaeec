#pragma once

#include "home/rooms/RoomItemView.h"

class Animator;
class SceneObject;

// A piece of furniture on the stage: the template of its id, for each room in a folder of its own. The
// template carries its own place in the room. Its children "01", "02" ... are its parts; the picture of part
// "01" is the SpriteRenderer of its child "01", and a child "last" beside that shows the piece before it
// while the new one is wiped over it. Fingers meet the pictures that have an outline.
class RoomItemGraphic : public RoomItemView {
public:
    explicit RoomItemGraphic(RoomItem& item);

    void Show() override;
    void Clear() override;
    bool TouchTest(Vec2 screenPos) const override;
    void Play(std::string_view state, float limit, Callback<> callback) override;
    void ShowSubPart(const std::string& path, bool show) override;
    void OnlyShowPart(const std::string& path) override;
    std::vector<SpriteName> GetSprites() const override;
    void SetLastRender(const std::vector<SpriteName>& sprites) override;

private:
    void AddEffects(const RoomItem& item);
    void AddController(const RoomItem& item);

    Ref<SceneObject> transform_;  // None when its template is missing.
    Ref<Animator> animator_;
};
