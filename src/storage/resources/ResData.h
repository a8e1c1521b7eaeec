#pragma once

#include <string>

struct Sprite;

// How much of something: an exact amount, or a range. Whoever copies a reward out of its table draws from the
// range; from then on it shows and gives the same, however often it is asked.
struct ResNum {
    int min = 0, max = 0;

    // Reads "5" or "3,8"; throws std::invalid_argument for anything else.
    void Init(const std::string& text);
    int Num() const { return _num >= 0 ? _num : min; }
    // Draws anew.
    int GenNum();

private:
    int _num = -1;  // Below 0 until it is drawn.
};

// Whatever the player can get: some amount of a resource or of a set's tiles; or what comes once, an effect
// of the tiles, a place in a room or a piece for one.
struct ResData {
    enum class Kind { Resource, Tiles, Effect, Place, Furniture };
    // Tables, letters and the server name sets of tiles as they name resources, from this number on.
    static constexpr int FirstTiles = 100001;

    int id = 0;
    std::string sid;  // The name of a piece of furniture, which has no number.
    ResNum num;
    const Sprite* sprite = nullptr;  // Where it has a picture of its own,
    std::string sprite_name;         // or the name of one in "UICommonAtlas".
    Kind kind = Kind::Resource;
    int room = 0;  // Of a place, and of a piece of furniture.

    bool IsCounted() const { return kind == Kind::Resource || kind == Kind::Tiles; }
    // Whether the entry has an amount to show.
    bool ShouldShowNum() const;
    // "x250", or a time such as "1h 30m" or "7d"; empty for what comes once.
    std::string NumString(const std::string& prefix) const;
};
