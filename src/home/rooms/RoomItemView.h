#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/objects/Callback.h"

class RoomItem;

// What the player sees of one piece of furniture. The rules of a room know no more of a picture than this, so
// they run without one: on a stage that draws nothing, and in tests.
class RoomItemView {
public:
    // Makes the view of a piece: a RoomItemGraphic, unless a test puts something else here.
    static std::function<std::unique_ptr<RoomItemView>(RoomItem& item)> Make;

    virtual ~RoomItemView() = default;

    virtual void Show() = 0;
    virtual void Clear() = 0;
    // Whether a finger at this point of the window, in pixels, means this piece.
    virtual bool TouchTest(Vec2 screenPos) const = 0;

    // Begins a state of its animator. `callback` comes at the state's end, or after `limit` seconds if that
    // is less and above 0. Without an animator or this state it comes after the limit, or at once.
    virtual void Play(std::string_view state, float limit = 0, Callback<> callback = {}) = 0;

    virtual void ShowSubPart(const std::string& path, bool show) = 0;
    // Shows this part, and hides those beside it.
    virtual void OnlyShowPart(const std::string& path) = 0;

    // What it shows, part by part, for the piece that follows it to be wiped over.
    virtual std::vector<SpriteName> GetSprites() const = 0;
    virtual void SetLastRender(const std::vector<SpriteName>& sprites) = 0;
};
