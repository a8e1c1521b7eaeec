/*
 * Builds trees of nodes from JSON templates. TemplateReader::Read looks in its cache, stops a file
 * that uses itself, and lets a TemplateFile do the work. That goes in two rounds: AddNode and
 * Apply make and place the nodes, calling Read again for a part that a node uses, and only then
 * are the gathered components handed out through take_. The same Apply fills new nodes and lays a
 * file's words over a part's copy, and slots and changes go through it too. A fault in a node is
 * reported and the reading goes on.
 */
#include "engine/objects/TemplateReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/draw/Camera.h"
#include "engine/objects/Blueprint.h"
#include "engine/ui/UIRect.h"

using Text = nlohmann::ordered_json;

namespace {

// Where a rectangle hangs in its parent's, in words. Numbers say the same more exactly.
struct Anchor {
    std::string_view words;
    // Shares of the parent's size, x from the left and y from the bottom, so "top" has y 1. Where
    // min and max differ along an axis the rectangle stretches with its parent; where they are
    // equal it hangs at a point.
    Vec2 min, max;
};
constexpr Anchor Point(std::string_view words, float x, float y) { return {words, {x, y}, {x, y}}; }
const Anchor anchors[] = {
    Point("top left", 0, 1),
    Point("top", 0.5f, 1),
    Point("top right", 1, 1),
    Point("left", 0, 0.5f),
    Point("center", 0.5f, 0.5f),
    Point("right", 1, 0.5f),
    Point("bottom left", 0, 0),
    Point("bottom", 0.5f, 0),
    Point("bottom right", 1, 0),
    {"stretch", {0, 0}, {1, 1}},
    {"stretch top", {0, 1}, {1, 1}},
    {"stretch middle", {0, 0.5f}, {1, 0.5f}},
    {"stretch bottom", {0, 0}, {1, 0}},
    {"stretch left", {0, 0}, {0, 1}},
    {"stretch center", {0.5f, 0}, {0.5f, 1}},
    {"stretch right", {1, 0}, {1, 1}},
};

struct Nothing {
    FIELDS(Nothing)
};

std::string LastName(const std::string& path) { return path.substr(path.rfind('/') + 1); }

}  // namespace

// One file while it is read.
class TemplateFile {
public:
    TemplateFile(TemplateReader& reader, const std::string& path) : reader_(reader), path_(path) {}

    std::unique_ptr<SceneObject> Read(const Text& text) {
        AddNode(nullptr, LastName(path_), text);
        for (const Said& said : components_) TakeComponent(said);
        return std::move(tree_);
    }

private:
    // Owns its fields, since FillSlot builds them in a local value that is gone before
    // TakeComponent runs.
    struct Said {
        SceneObject* node;
        std::string className;
        Text fields;
    };

    // Read returns a part with its components filled, so the keys of this node come on top of a
    // finished copy. The name given here goes to a new node or to the root; a copied child keeps
    // the part's name unless "name" says otherwise.
    void AddNode(SceneObject* parent, const std::string& name, const Text& text) {
        const auto use = text.find("use");
        const std::string part = use != text.end() && use->is_string() ? use->get<std::string>() : "";
        const auto original = use != text.end() ? reader_.Read(part) : nullptr;

        auto made = original ? CopyPart(*original) : Blueprint::Node(name);
        SceneObject& node = *made;
        if (parent) {
            Blueprint::Append(*parent, std::move(made));
        } else {
            node.name = name;
            root_ = &node;
            tree_ = std::move(made);
        }
        if (use != text.end() && !original) FaultAt(node, fmt::format("there is no part \"{}\"", part));
        Apply(node, text);
    }

    // Slots are kept by the address of their node, so the copied nodes need entries of their own,
    // or the file that uses the part couldn't fill them.
    std::unique_ptr<SceneObject> CopyPart(const SceneObject& part) {
        CopiedObjects copies;
        auto node = Blueprint::Copy(part, copies);
        for (const auto& [original, copy] : copies.All()) {
            const auto slots = reader_.slots_.find(original);
            if (slots == reader_.slots_.end()) continue;
            const auto list = slots->second;
            reader_.slots_[copy] = list;
        }
        return node;
    }

    // Lays what stands here over what the node is already.
    void Apply(SceneObject& node, const Text& text) {
        // Apply calls itself for children and changes, so the outer node is put back at the end
        // and Fault names the right one again.
        const SceneObject* outer = std::exchange(node_, &node);
        if (text.is_object()) {
            if (const auto name = text.find("name"); name != text.end()) SetName(node, *name);
            Place(node, text);
            if (const auto children = text.find("children"); children != text.end())
                AddChildren(node, *children);  // First, since slots and changes may name them.
            // In the file's order, which ordered_json keeps: of a slot and a change that set the
            // same thing, the later one wins.
            for (const auto& [key, value] : text.items()) ApplyKey(node, key, value);
        } else {
            Fault("named values in braces are expected");
        }
        node_ = outer;
    }

    // The keys in done are handled by AddNode and Apply. Of the rest, a capital first letter means
    // a component, as in "Label", and what is left must be a slot of this node.
    void ApplyKey(SceneObject& node, const std::string& key, const Text& value) {
        static const std::set<std::string_view> done = {"use",   "name",   "at",   "size",  "anchor",
                                                        "pivot", "margin", "turn", "scale", "children"};
        if (done.contains(key)) return;
        if (key == "active") return SetActive(node, value);
        if (key == "layer") return SetLayer(node, value);
        if (key == "slots") return AddSlots(node, value);
        if (key == "change") return ChangeNodes(node, value);
        if (key == "states") return Say(node, "Animator", Text::object({{"states", value}}));
        if (!key.empty() && std::isupper(static_cast<unsigned char>(key[0]))) return Say(node, key, value);
        FillSlot(node, key, value);
    }

    void SetName(SceneObject& node, const Text& value) {
        if (!value.is_string() || value.empty()) return Fault("name: a text is expected");
        node.name = value.get<std::string>();
        if (node.name.find('/') != node.name.npos) Fault("name: it can't hold \"/\"");
    }

    void SetActive(SceneObject& node, const Text& value) {
        if (!value.is_boolean()) return Fault("active: true or false is expected");
        Blueprint::SetActive(node, value.get<bool>());
    }

    void SetLayer(SceneObject& node, const Text& value) {
        if (!value.is_string()) return Fault("layer: a text is expected");
        node.layer = Layers::Number(value.get<std::string>());
    }

    void AddChildren(SceneObject& node, const Text& value) {
        if (!value.is_array()) return Fault("children: a list is expected");
        for (const Text& child : value) AddNode(&node, "Node", child);
    }

    // ---- Its place ----

    // The numbers of a key, of which there must be so many; a single one stands for itself. None when the key
    // is missing or wrong.
    std::vector<float> Numbers(const Text& text, const char* key, std::initializer_list<std::size_t> counts) {
        // For counts {1, 2}, 3 gives {3} and [3, 4] gives {3, 4}, while [3, 4, 5] and [] are
        // faults. An empty result lets the caller leave the value as it is.
        const auto value = text.find(key);
        if (value == text.end()) return {};
        const bool areNumbers =
            value->is_number() || (value->is_array() && std::ranges::all_of(*value, [](const Text& item) {
                                       return item.is_number();
                                   }));
        const std::size_t count = value->is_array() ? value->size() : 1;
        if (!areNumbers || std::ranges::find(counts, count) == counts.end()) {
            Fault(fmt::format("{}: {} numbers are expected", key, fmt::join(counts, " or ")));
            return {};
        }
        if (value->is_number()) return {value->get<float>()};
        return value->get<std::vector<float>>();
    }

    void Place(SceneObject& node, const Text& text) {
        if (const auto turn = Numbers(text, "turn", {1}); !turn.empty()) node.SetTurn(turn[0]);
        const auto scale = Numbers(text, "scale", {1, 2});
        if (scale.size() == 1) node.SetScale(scale[0]);
        if (scale.size() == 2) node.SetScale({scale[0], scale[1], 1});

        // Each of these keys makes the node a rectangle; "at" alone doesn't, and then sets the
        // local position of a plain node.
        for (const char* key : {"size", "anchor", "pivot", "margin"})
            if (text.contains(key)) Blueprint::Rectangle(node);
        if (node.Rectangle()) node.Rectangle()->SetShape(ShapeOf(node.Rectangle()->GetShape(), text));

        // After the shape, since a stretching anchor or a margin sets the anchored place too and
        // would undo this one.
        const auto at = Numbers(text, "at", {2, 3});
        if (at.empty()) return;
        const Vec2 place{at[0], at[1]};
        const float depth = at.size() == 3 ? at[2] : node.LocalPosition().z;
        if (!node.Rectangle()) return node.SetLocalPosition({place, depth});
        node.SetLocalPosition({node.LocalPosition().XY(), depth});
        node.Rectangle()->SetAnchored(place);
    }

    // The order matters: margin reckons with the anchor and the pivot, and replaces size along the
    // axes that stretch.
    UIRect::Shape ShapeOf(UIRect::Shape shape, const Text& text) {
        if (text.contains("anchor")) SetAnchor(shape, text["anchor"]);
        if (const auto pivot = Numbers(text, "pivot", {2}); !pivot.empty())
            shape.pivot = {pivot[0], pivot[1]};
        if (const auto size = Numbers(text, "size", {2}); !size.empty()) shape.sizeDelta = {size[0], size[1]};

        auto margin = Numbers(text, "margin", {1, 4});
        if (margin.empty()) return shape;
        margin.resize(4, margin[0]);
        const auto [left, top, right, bottom] = std::tie(margin[0], margin[1], margin[2], margin[3]);
        // A margin needs two edges to keep away from, so a point anchor becomes a full stretch. An
        // anchor that stretches along one axis stays, and the margin then counts on that axis
        // only: with "stretch top", the top and bottom numbers do nothing.
        if (shape.anchorMin == shape.anchorMax) shape.anchorMin = {0, 0}, shape.anchorMax = {1, 1};
        if (shape.anchorMin.x != shape.anchorMax.x) {
            // With left 10, right 30 and a pivot of 0.5, sizeDelta.x is -40 and anchored.x is 10 -
            // 0.5 * 40 = -10: the middle moves 10 to the left, as the right margin is the wider
            // one.
            shape.sizeDelta.x = -left - right;
            shape.anchored.x = left - shape.pivot.x * (left + right);
        }
        if (shape.anchorMin.y != shape.anchorMax.y) {
            // Here the bottom takes the place of the left, because y counts upward: top 20 and
            // bottom 40 give -60 and 40 - 0.5 * 60 = 10.
            shape.sizeDelta.y = -bottom - top;
            shape.anchored.y = bottom - shape.pivot.y * (bottom + top);
        }
        return shape;
    }

    // Where it stretches now, it fills its parent until size or margin say otherwise.
    void SetAnchor(UIRect::Shape& shape, const Text& value) {
        const auto named =
            std::ranges::find(anchors, value.is_string() ? value.get<std::string>() : "", &Anchor::words);
        if (named != std::end(anchors)) {
            shape.anchorMin = named->min;
            shape.anchorMax = named->max;
        } else if (value.is_string()) {
            return Fault(fmt::format("anchor: \"{}\" is not known", value.get<std::string>()));
        } else {
            // Wrapped, so that Numbers can check it under its key. The order is min x, min y, max
            // x, max y: [0, 0.5, 1, 0.5] is the same as "stretch middle".
            const auto numbers = Numbers(Text::object({{"anchor", value}}), "anchor", {4});
            if (numbers.empty()) return;
            shape.anchorMin = {numbers[0], numbers[1]};
            shape.anchorMax = {numbers[2], numbers[3]};
        }
        if (shape.anchorMin.x != shape.anchorMax.x) shape.sizeDelta.x = shape.anchored.x = 0;
        if (shape.anchorMin.y != shape.anchorMax.y) shape.sizeDelta.y = shape.anchored.y = 0;
    }

    // ---- Parts ----

    void AddSlots(SceneObject& node, const Text& value) {
        if (!value.is_object()) return Fault("slots: named values in braces are expected");
        auto& slots = reader_.slots_[&node];
        for (const auto& [name, target] : value.items()) {
            // A name that the part has already gets new targets instead of more of them.
            std::erase_if(slots, [&name = name](const auto& slot) { return slot.name == name; });
            auto& slot = slots.emplace_back();
            slot.name = name;
            for (const Text& one : target.is_array() ? target : Text::array({target})) {
                if (!one.is_string()) return Fault(fmt::format("slots.{}: a text is expected", name));
                slot.targets.push_back(one.get<std::string>());
                const std::string path = SplitTarget(slot.targets.back()).first;
                if (!node.Find(path)) Fault(fmt::format("slots.{}: there is no node \"{}\"", name, path));
            }
        }
    }

    // "Path/To/Node:Label.text", or only what stands behind the colon for the node itself.
    static std::pair<std::string, std::string> SplitTarget(const std::string& target) {
        // "Icon:Image.color" gives {"Icon", "Image.color"}, and "Label.text" gives {"",
        // "Label.text"}.
        const std::size_t colon = target.find(':');
        if (colon == target.npos) return {"", target};
        return {target.substr(0, colon), target.substr(colon + 1)};
    }

    void FillSlot(SceneObject& node, const std::string& name, const Text& value) {
        const auto known = reader_.slots_.find(&node);
        // A copy, since Change leads back into Apply, which may add slots and so alter the list
        // being walked.
        const auto slots =
            known == reader_.slots_.end() ? std::vector<TemplateReader::Slot>() : known->second;
        const auto slot = std::ranges::find(slots, name, &TemplateReader::Slot::name);
        if (slot == slots.end()) return Fault(fmt::format("\"{}\" is not known here", name));
        for (const std::string& target : slot->targets) {
            const auto [path, key] = SplitTarget(target);
            const std::size_t dot = key.find('.');
            Text change = Text::object();
            // "Title:Label.text" filled with "Shop" becomes {"Label": {"text": "Shop"}} for the
            // node Title; "Title:active" filled with false becomes {"active": false}. As Change
            // takes it like text from the file, a target may even be a slot of the deeper node.
            if (dot == key.npos)
                change[key] = value;
            else
                change[key.substr(0, dot)][key.substr(dot + 1)] = value;
            if (SceneObject* deeper = node.Find(path)) Change(*deeper, change);
        }
    }

    void ChangeNodes(SceneObject& node, const Text& value) {
        if (!value.is_object()) return Fault("change: named values in braces are expected");
        for (const auto& [path, change] : value.items()) {
            if (SceneObject* deeper = node.Find(path))
                Change(*deeper, change);
            else
                Fault(fmt::format("change: there is no node \"{}\"", path));
        }
    }

    void Change(SceneObject& node, const Text& change) {
        Apply(node, change);
        if (change.contains("use")) FaultAt(node, "use: only a new node can be a part's copy");
    }

    // ---- Components ----

    // Components wait until all nodes exist, since they may refer to any.
    void Say(SceneObject& node, const std::string& className, const Text& fields) {
        components_.push_back({&node, className, fields});
    }

    // Takes "enabled" out first, as it is meant for the component itself and not for its fields.
    // {"enabled": false} leaves "{}", with which the game's Fill only adds the component and
    // switches it off.
    void TakeComponent(const Said& said) {
        ComponentText text{*root_, *said.node, said.className, {}, {}};
        Text fields = said.fields;
        if (fields.is_object() && fields.contains("enabled")) {
            if (!fields["enabled"].is_boolean())
                return FaultAt(*said.node, said.className + ": enabled: true or false is expected");
            text.enabled = fields["enabled"].get<bool>();
            fields.erase("enabled");
        }
        text.fields = fields.dump();
        std::vector<JsonFault> faults;
        reader_.take_(text, faults);
        for (const JsonFault& fault : faults)
            FaultAt(*said.node, fmt::format("{}: {}", said.className, fault.Text()));
    }

    // Something wrong with the node that is being read.
    void Fault(const std::string& message) { FaultAt(*node_, message); }
    void FaultAt(const SceneObject& node, const std::string& message) {
        reader_.report_(path_, {node.Path(), message});
    }

    TemplateReader& reader_;
    const std::string path_;
    // Owns the nodes that root_, node_ and components_ only point to, so Read gives it away last.
    std::unique_ptr<SceneObject> tree_;
    SceneObject* root_ = nullptr;
    const SceneObject* node_ = nullptr;
    std::vector<Said> components_;
};

TemplateReader::TemplateReader(Source source, Take take, Report report)
    : source_(std::move(source)), take_(std::move(take)), report_(std::move(report)) {}

TemplateReader::~TemplateReader() = default;

std::shared_ptr<const SceneObject> TemplateReader::Read(const std::string& path) {
    if (const auto known = trees_.find(path); known != trees_.end()) return known->second;
    // The set holds the files that are being read. If Shop uses Button and Button uses Shop, the
    // second Read of Shop finds it there and ends the circle.
    if (!open_.insert(path).second) {
        report_(path, {"", "it uses itself"});
        return nullptr;
    }

    std::unique_ptr<SceneObject> tree;
    if (const auto source = source_(path)) {
        try {
            Json::Read<Nothing>(*source, {.mayComment = true});  // Says best what is wrong with a text.
            tree = TemplateFile(*this, path).Read(Text::parse(*source, nullptr, true, true));
        } catch (const JsonError& error) {
            report_(path, {"", error.what()});
        }
    }
    // Also after an error, or the next try would be taken for a circle.
    open_.erase(path);
    if (!tree) return nullptr;  // The file may still arrive.
    return trees_[path] = std::move(tree);
}

// Both go together: slots_ is kept by the addresses of nodes in these trees, and a new node may
// get an old address.
void TemplateReader::Clear() {
    trees_.clear();
    slots_.clear();
}
