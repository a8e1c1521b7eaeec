#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "TemplateCheck.h"
#include "engine/data/Fields.h"

struct StoryDataJson;
struct StoryTable;

// What happens to a room when a scene begins: the player comes in, all of its places are furnished, or he has
// seen it grow once more.
enum class RoomMoment { none, entered, complete, reviewed };
NAMES(RoomMoment, none, entered, complete, reviewed)

// Where a scene leads: to the player's name, the room's blueprint, a look back at how it grew, or the rooms.
enum class SceneEnd { nowhere, name, blueprint, review, rooms };
NAMES(SceneEnd, nowhere, name, blueprint, review, rooms)

namespace packer {

class Room;

// The scenes of a room, written like a play: a file of content/story, named after the room's own.
//
//     "1010301": {"when": {"stands": "rug"},
//                 "lines": ["neighbour happy", "companion suprise"], "then": "name"}
//
// A scene's number is saved by players and never used again. Its lines count on from it, and the words of
// each stand under its number in content/texts/story.json. Of several scenes that are due, the first in the
// file is told; when a place was the occasion, the others follow.
//
// A line says who speaks, and in which pose; "neighbour talk, companion sad" also says how the other one
// listens. The pose "think" is for what is only thought, and the dog never says a word aloud.
class Story {
public:
    Story(std::filesystem::path source, const Room& room);

    // Adds its rows to the table that knows all people. Refused are a person, a pose, a place or a text that
    // doesn't exist.
    void AddRows(StoryTable& table, const IsThere& isThere) const;
    bool Has(const std::string& scene) const;
    // Whether one of its scenes leads to the list of rooms.
    bool LeadsToRooms() const;

private:
    // One of these.
    struct When {
        RoomMoment room = RoomMoment::none;
        std::string stands;  // These places are furnished: "rug", or "rug table".
        bool named = false;  // The player has given his name.
        int won = 0;         // The player comes home from this level.
        FIELDS(When, room, stands, named, won)
    };
    struct Scene {
        When when;
        std::string left = "companion";  // Who stands on the left; the others come from the right.
        std::vector<std::string> lines;
        SceneEnd then = SceneEnd::nowhere;
        FIELDS(Scene, when, left, lines, then)
    };

    void AddRows(int number, const Scene& scene, StoryTable& table, const IsThere& isThere) const;
    void SetTrigger(const When& when, StoryDataJson& row) const;
    std::string NodesOf(const std::string& kinds) const;

    std::filesystem::path file_;
    const Room* room_;
    NamedList<Scene> scenes_;
};

}  // namespace packer
