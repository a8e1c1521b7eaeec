#include "People.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <vector>

#include "Sources.h"
#include "Tags.h"
#include "engine/data/Json.h"

namespace fs = std::filesystem;
using Tree = nlohmann::ordered_json;

namespace packer {

namespace {

constexpr const char *sheetName = "characters.svg", *atlasName = "PeopleAtlas";
constexpr float pixelsPerUnit = 1.45f;  // All people together just fill a page.

// A figure stands on the middle of its lower edge. Its body reaches further down, behind whatever covers the
// end.
constexpr Vec2 figureSize{420, 560}, feet{210, 560}, bodyEnd{210, 640};

// A person in no other pose shows these pictures.
constexpr const char *hanging = "down", *openEyes = "open", *smile = "smile";

constexpr float speaking = 2.6f;  // Seconds: about as long as one reads a line.

// How somebody stands and looks. Left and right are the player's; angles are degrees, heights units.
struct Pose {
    std::string eyes = openEyes, mouth = smile;
    std::vector<std::string> arms{hanging, hanging};  // A person who has no such picture lets it hang.
    bool speaks = false;                              // The person's mouth opens and closes for a while.
    float wide = 1;                                   // How much taller his eyes are,
    float brows = 0, worry = 0;                       // how far his brows rise, and their inner ends turn up,
    float tilt = 0, up = 0;                           // how far his head turns and rises,
    float wave = 0, ears = 0;                         // raised arms wave, and ears turn outwards.
    FIELDS(Pose, eyes, mouth, arms, speaks, wide, brows, worry, tilt, up, wave, ears)
};

// ---- The sheet ----

// A person on the sheet: his parts from back to front, and the points that head, arms and ears turn about.
// All places are those of the figure, from its upper left corner, with y downwards.
struct Person {
    std::string name;
    std::vector<std::pair<std::string, Rect>> parts;
    Vec2 neck, shoulder, ear;

    const Rect* Find(std::string_view part) const {
        const auto found = std::ranges::find(parts, part, &std::pair<std::string, Rect>::first);
        return found == parts.end() ? nullptr : &found->second;
    }
};

Vec2 Point(std::string_view tag, const char* attribute) {
    const auto numbers = Numbers(Attribute(tag, attribute));
    return numbers.size() == 2 ? Vec2{numbers[0], numbers[1]} : Vec2{};
}

std::vector<Person> ReadSheet(const std::string& sheet) {
    std::vector<Person> people;
    ForEachTag(sheet, "g", [&](std::string_view tag) {
        if (!Attribute(tag, "data-neck").empty())
            people.push_back({std::string(Attribute(tag, "id")),
                              {},
                              Point(tag, "data-neck"),
                              Point(tag, "data-shoulder"),
                              Point(tag, "data-ear")});
    });
    ForEachTag(sheet, "svg", [&](std::string_view tag) {
        const std::string id(Attribute(tag, "id"));
        const auto place = Numbers(Attribute(tag, "viewBox"));
        for (Person& person : people)
            if (id.starts_with(person.name + "_") && place.size() == 4)
                person.parts.push_back(
                    {id.substr(person.name.size() + 1), {place[0], place[1], place[2], place[3]}});
    });
    return people;
}

// ---- Nodes ----

// The place of something in the figure, as a node at `origin` sees it.
Tree From(Vec2 origin, Vec2 place) { return {place.x - origin.x, origin.y - place.y}; }

Tree Group(const std::string& name, Vec2 origin, Vec2 place, Tree children) {
    return {{"name", name}, {"at", From(origin, place)}, {"children", std::move(children)}};
}

Tree Picture(const Person& person, const std::string& part, Vec2 origin, const std::string& name) {
    const Rect* place = person.Find(part);
    if (!place) throw std::runtime_error(fmt::format("{} has no {} on the sheet", person.name, part));
    const std::string sprite = fmt::format("{}/{}_{}", atlasName, person.name, part);
    return {{"name", name},
            {"at", From(origin, place->Center())},
            {"size", {place->width, place->height}},
            {"Image", {{"sprite", sprite}, {"catchesTouch", false}}}};
}

// All pictures of a kind, of which only the usual one is shown: "mouth_smile" becomes "smile".
Tree Choice(const Person& person, const std::string& kind, Vec2 origin, std::string_view usual) {
    Tree all = Tree::array();
    for (const auto& [part, place] : person.parts) {
        if (!part.starts_with(kind)) continue;
        const std::string name = part.substr(kind.size());
        all.push_back(Picture(person, part, origin, name));
        if (name != usual) all.back()["active"] = false;
    }
    return all;
}

// ---- Moves ----

Tree Move(const std::string& node, const char* what, Tree keys, const char* ease) {
    return {{"node", node}, {"what", what}, {"keys", std::move(keys)}, {"ease", ease}};
}

// From the first moment on.
Tree Set(const std::string& node, const char* what, float value) {
    return Move(node, what, Tree::array({{0, value}}), "Linear");
}

// Goes a little past its place, and settles there.
Tree Swing(const std::string& node, const char* what, float from, float to) {
    return Move(node, what, {{0, from}, {0.25, to}}, "OutBack");
}

// Goes there and back between these moments.
Tree Sway(const std::string& node, const char* what, float rest, float other,
          const std::vector<float>& moments) {
    Tree keys = Tree::array();
    for (std::size_t i = 0; i < moments.size(); ++i) keys.push_back({moments[i], i % 2 ? other : rest});
    return Move(node, what, keys, "InOutSine");
}

// Shows or hides a picture for a moment, again and again. It is there while its value is above one half.
Tree Flicker(const std::string& node, bool shows, const std::vector<float>& moments) {
    constexpr float seconds = 0.12f;
    const int rest = shows ? 0 : 1;
    Tree keys = Tree::array();
    for (const float at : moments) {
        keys.push_back({at - seconds / 2, rest});
        keys.push_back({at + seconds / 2, 1 - rest});
        keys.push_back({at + seconds * 3 / 2, rest});
    }
    return Move(node, "active", keys, "Linear");
}

Tree Loop(const char* name, float length, Tree moves) {
    return {{name, {{"length", length}, {"loop", true}, {"moves", std::move(moves)}}}};
}

Tree Breathing() {
    const std::vector<float> breath{0, 1.6f, 3.5f};
    Tree states = Loop("Breathe", 3.5f,
                       {Sway("Behind", "y", 0, 3, breath), Sway("Face", "y", 0, 3, breath),
                        Sway("Body", "scaleY", 1, 1.01f, breath), Sway("Arms", "scaleY", 1, 1.01f, breath)});
    states["Breathe"]["movesPerSecond"] = 10;  // By less than a pixel.
    return states;
}

// Every few seconds, now and then twice.
Tree Blinking() {
    const std::vector<float> moments{3.1f, 7.4f, 10.9f, 11.3f, 15.8f};
    return Loop("Blink", 17.5f, {Flicker("Look", false, moments), Flicker("Lids", true, moments)});
}

// ---- A pose as a state ----

// Each pose names only what it changes; the animator puts the rest back.
class PoseState {
public:
    PoseState(const Person& person, const Pose& pose) : person_(person), pose_(pose) {
        AddFace();
        AddHead();
        AddArm("Breath/Arms/Left/Shoulder", pose.arms.at(0));
        AddArm("Breath/Arms/Right/Shoulder", pose.arms.at(1));
    }

    Tree Get() const { return {{"length", pose_.speaks ? speaking : 1.3f}, {"moves", moves_}}; }

private:
    void Choose(const std::string& group, const std::string& usual, const std::string& chosen) {
        if (chosen == usual) return;
        moves_.push_back(Set(group + "/" + usual, "active", 0));
        moves_.push_back(Set(group + "/" + chosen, "active", 1));
    }

    void AddFace() {
        for (const std::string& part : {"eyes_" + pose_.eyes, "mouth_" + pose_.mouth})
            if (!person_.Find(part)) throw std::runtime_error("the sheet has no " + part);
        Choose(face_ + "/Eyes", openEyes, pose_.eyes);
        if (pose_.wide != 1) moves_.push_back(Set(face_ + "/Eyes", "scaleY", pose_.wide));
        if (pose_.speaks) {
            std::vector<float> words;
            for (float at = 0.06f; at < speaking - 0.2f; at += 0.24f) words.push_back(at);
            moves_.push_back(Flicker(face_ + "/Mouth/" + pose_.mouth, false, words));
            moves_.push_back(Flicker(face_ + "/Mouth/talk", true, words));
        } else {
            Choose(face_ + "/Mouth", smile, pose_.mouth);
        }
        if (pose_.brows != 0) moves_.push_back(Set(face_ + "/Brows", "y", pose_.brows));
        if (pose_.worry == 0) return;
        moves_.push_back(Set(face_ + "/Brows/left", "turn", pose_.worry));
        moves_.push_back(Set(face_ + "/Brows/right", "turn", -pose_.worry));
    }

    void AddHead() {
        const float neck = feet.y - person_.neck.y;
        for (const std::string& head : {face_, std::string("Breath/Behind/Nod")}) {
            moves_.push_back(Swing(head, "turn", -pose_.tilt / 2, pose_.tilt));
            moves_.push_back(Swing(head, "y", neck - 4, neck + pose_.up));
        }
        if (pose_.ears == 0 || !person_.Find("ear_left")) return;
        moves_.push_back(Swing(face_ + "/EarLeft", "turn", 0, -pose_.ears));
        moves_.push_back(Swing(face_ + "/EarRight", "turn", 0, pose_.ears));
    }

    void AddArm(const std::string& shoulder, const std::string& way) {
        if (!std::ranges::count(std::array{hanging, "up", "in", "hip"}, way))
            throw std::runtime_error(fmt::format("nobody's arm is \"{}\"", way));
        if (way == hanging || !person_.Find("arm_left_" + way)) return;
        Choose(shoulder, hanging, way);
        if (way == "up" && pose_.wave != 0)
            moves_.push_back(Sway(shoulder, "turn", 0, pose_.wave, {0, 0.2f, 0.4f, 0.6f, 0.8f, 1, 1.25f}));
        else
            moves_.push_back(Swing(shoulder, "turn", 6, 0));
    }

    const Person& person_;
    const Pose& pose_;
    const std::string face_ = "Breath/Face/Nod";
    Tree moves_ = Tree::array();
};

// ---- The whole figure ----

Tree MakeFace(const Person& person) {
    const Vec2 neck = person.neck;
    const Rect* eyes = person.Find("eyes_open");
    const Vec2 middle = eyes ? eyes->Center() : neck;
    Tree open =
        Group(openEyes, middle, middle,
              {Picture(person, "eyes_open", middle, "Look"), Picture(person, "eyes_closed", middle, "Lids")});
    open["children"][1]["active"] = false;
    open["states"] = Blinking();
    Tree happy = Picture(person, "eyes_happy", middle, "happy");
    happy["active"] = false;
    Tree face = {
        Picture(person, "head", neck, "Head"), Group("Eyes", neck, middle, {open, happy}),
        Group("Mouth", neck, neck, Choice(person, "mouth_", neck, smile)),
        Group("Brows", neck, neck,
              {Picture(person, "brow_left", neck, "left"), Picture(person, "brow_right", neck, "right")})};
    if (person.Find("hair_front")) face.push_back(Picture(person, "hair_front", neck, "Hair"));
    if (!person.Find("ear_left")) return face;
    const Vec2 left = person.ear, right{2 * feet.x - left.x, left.y};
    face.push_back(Group("EarLeft", neck, left, Tree::array({Picture(person, "ear_left", left, "Ear")})));
    face.push_back(Group("EarRight", neck, right, Tree::array({Picture(person, "ear_right", right, "Ear")})));
    return face;
}

// Both arms are the left one; the right one is mirrored.
Tree MakeArms(const Person& person) {
    Tree ways = Choice(person, "arm_left_", person.shoulder, "");
    ways.push_back(Picture(person, "arm_left", person.shoulder, hanging));
    const Tree shoulder = Tree::array({Group("Shoulder", bodyEnd, person.shoulder, ways)});
    Tree right = Group("Right", bodyEnd, bodyEnd, shoulder);
    right["scale"] = {-1, 1};
    return Group("Arms", feet, bodyEnd, {Group("Left", bodyEnd, bodyEnd, shoulder), right});
}

std::string MakeTemplate(const Person& person, const Tree& states) {
    const auto nodding = [&](const char* name, const Tree& parts) {
        return Group(name, feet, feet, Tree::array({Group("Nod", feet, person.neck, parts)}));
    };
    Tree parts = {
        nodding("Behind", Tree::array({Picture(person, "hair_back", person.neck, "Hair")})),
        Group("Body", feet, bodyEnd, Tree::array({Picture(person, "body", bodyEnd, "Body")})),
    };
    // A dog's head hangs before its legs.
    const bool isHeadBefore = person.Find("arm_left") < person.Find("head");
    if (isHeadBefore) parts.push_back(MakeArms(person));
    parts.push_back(nodding("Face", MakeFace(person)));
    if (!isHeadBefore) parts.push_back(MakeArms(person));
    Tree breath = Group("Breath", feet, feet, parts);
    breath["states"] = Breathing();
    // The animator comes first: the figure plays its pose on it when both are shown.
    return Tree{{"anchor", "bottom"}, {"pivot", {0.5, 0}},        {"size", {figureSize.x, figureSize.y}},
                {"states", states},   {"Figure", Tree::object()}, {"children", Tree::array({breath})}}
        .dump();
}

}  // namespace

People::People(const fs::path& content, const fs::path& source) : sheet_(content / "drawings" / sheetName) {
    const Tree text = Tree::parse(ReadJson(source));
    const Tree poses = text.value("poses", Tree::object()), habits = text.value("people", Tree::object());
    for (const auto& [name, pose] : poses.items()) poses_.insert(name);

    Refused refused;
    Tree sprites = Tree::object();
    for (const Person& person : ReadSheet(ReadFile(sheet_))) {
        names_.insert(person.name);
        for (const auto& [part, place] : person.parts)
            if (part != "arm_right")
                sprites[person.name + "_" + part] = {
                    {"svg", fmt::format("{}#{}_{}", sheetName, person.name, part)}};
        const Tree own = habits.value(person.name, Tree::object());
        Tree states = Tree::object();
        std::string where = person.name;
        try {
            for (const auto& [name, pose] : poses.items()) {
                where = fmt::format("{}: {}", person.name, name);
                Tree all = pose;
                for (const std::string& habit : {std::string("always"), name})
                    if (own.contains(habit)) all.update(own[habit]);
                states[name] =
                    PoseState(person, Json::Read<Pose>(all.dump(), {.unknownIsFault = true})).Get();
            }
            templates_["Prefabs/StorySpine/" + person.name] = MakeTemplate(person, states);
        } catch (const std::exception& error) {
            refused.Add(source, where, error.what());
        }
    }
    for (const auto& [name, own] : habits.items())
        if (!names_.contains(name)) refused.Add(source, name, "is not on the sheet");
    refused.ThrowIfAny();
    parts_ = std::make_shared<Atlas>(content, source, atlasName,
                                     Tree{{"scale", pixelsPerUnit}, {"sprites", sprites}}.dump());
}

}  // namespace packer
