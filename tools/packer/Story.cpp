/*
 * Turns the scenes of a room's story file into rows of the story table. The constructor reads the
 * scenes; the public AddRows hands each to the private one, which writes one row for each line and
 * chains them by next_id. What starts a scene goes on its first row, through SetTrigger, and what
 * follows it on its last, through FinishOf. Checks in here throw without a place, and Gather adds
 * the file and the scene's number.
 */
#include "Story.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "Actor.h"
#include "Room.h"
#include "Sources.h"
#include "deco/story/formats/StoryTable.h"
#include "engine/data/Json.h"
#include "util/formats/ColumnText.h"

namespace packer {

namespace {

constexpr int saidAloud = 1, onlyThought = 2;  // Kinds of boxes.
constexpr std::string_view silentOne = "dog";

// The array is indexed by the value of SceneEnd, so both must keep the same order and length:
// `blueprint` is 2 and picks PopUpBluePrint.
int FinishOf(SceneEnd then) {
    using enum StoryFinishActionType;
    constexpr std::array actions{None, PopUpNameUI, PopUpBluePrint, CompareOldNNew, UnlockNewRoom};
    return int(actions[std::size_t(then)]);
}

}  // namespace

// Only a pointer to the room is kept, so the room has to outlive the story.
Story::Story(std::filesystem::path source, const Room& room)
    : file_(std::move(source)), room_(&room), scenes_(ReadRecord<NamedList<Scene>>(file_)) {}

bool Story::Has(const std::string& scene) const {
    return std::ranges::any_of(scenes_, [&](const auto& each) { return each.first == scene; });
}

bool Story::LeadsToRooms() const {
    return std::ranges::any_of(scenes_,
                               [](const auto& scene) { return scene.second.then == SceneEnd::rooms; });
}

// Each scene is gathered by itself, so one that is refused doesn't hide what is wrong with the
// next. Within a scene the first refusal ends the work.
void Story::AddRows(StoryTable& table, const IsThere& isThere) const {
    Refused refused;
    for (const auto& [number, scene] : scenes_)
        refused.Gather(file_, number, [&] { AddRows(ReadNumber(number), scene, table, isThere); });
    refused.ThrowIfAny();
}

void Story::AddRows(int number, const Scene& scene, StoryTable& table, const IsThere& isThere) const {
    const auto read = [&](const std::string& words) { return Actor(words, table.npc, isThere); };
    Require(!scene.lines.empty(), "nobody says anything");
    for (std::size_t i = 0; i < scene.lines.size(); ++i) {
        // In "neighbour talk, companion sad" the comma is at 14, so the speaker is the first 14
        // letters and the listener starts at 16. Without a comma, npos makes substr take the whole
        // line.
        const std::size_t comma = scene.lines[i].find(", ");
        const Actor speaker = read(scene.lines[i].substr(0, comma));
        const bool isLast = i + 1 == scene.lines.size();
        // Scene 1010301 with two lines gives row 1010301, which leads to 1010302, which leads to
        // 0, the end.
        StoryDataJson row{
            .id = number + int(i),
            .next_id = isLast ? 0 : number + int(i) + 1,
            .npc_id = speaker.person,
            .emotion_id = speaker.pose,
            .position = speaker.name == scene.left ? 0 : 1,
            .dialogueBox = speaker.name == silentOne || speaker.pose == "think" ? onlyThought : saidAloud,
            .skip = scene.lines.size() > 1,
            .en = std::to_string(number + i),
            .storyRoomRes = room_->Resource(),
            .storyRoom = room_->Number()};
        Require(isThere("text", row.en), fmt::format("there is no text \"{}\"", row.en));
        if (comma != std::string::npos) {
            const Actor listener = read(scene.lines[i].substr(comma + 2));
            row.opposite_npc = listener.person;
            row.opposite_emotion_id = listener.pose;
        }
        if (i == 0) SetTrigger(scene.when, row);
        if (isLast) {
            row.stepFinishActionType = FinishOf(scene.then);
            if (scene.then == SceneEnd::blueprint) row.stepFinishActionParam = "0";
        }
        table.story.push_back(row);
    }
}

// `set` refuses a second occasion because the first has already filled triggerType, and the last
// check refuses a scene without one. Several places in `stands` are still a single occasion.
void Story::SetTrigger(const When& when, StoryDataJson& row) const {
    using enum StoryTriggerType;
    const auto set = [&](StoryTriggerType type, const std::string& parameter) {
        Require(!row.triggerType, "when: one occasion is expected");
        row.triggerType = int(type);
        row.triggerParam = parameter;
    };
    const std::string resource = std::to_string(room_->Resource());
    if (when.room == RoomMoment::entered) set(EnterRoom, resource);
    if (when.room == RoomMoment::complete)
        set(RoomNode, fmt::format("{}", fmt::join(room_->MainNodes(), ",")));
    if (when.room == RoomMoment::reviewed) set(CloseCompareNewNOld, resource);
    if (!when.stands.empty()) set(RoomNode, NodesOf(when.stands));
    if (when.named) set(CloseNameUI, "");
    if (when.won) set(CompleteTileLevel, std::to_string(when.won));
    Require(row.triggerType, "when: an occasion is missing");
}

// The numbers of the places with these kinds of furniture.
std::string Story::NodesOf(const std::string& kinds) const {
    std::vector<int> nodes;
    for (const std::string& kind : ReadParts(kinds, ' ')) {
        // NodeOf gives 0 for a kind that the room doesn't have.
        nodes.push_back(room_->NodeOf(kind));
        Require(nodes.back(), fmt::format("when: there is no place \"{}\"", kind));
    }
    return fmt::format("{}", fmt::join(nodes, ","));
}

}  // namespace packer
