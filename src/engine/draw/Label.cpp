#include "engine/draw/Label.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/draw/Lettering.h"
#include "engine/draw/Painter.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(Label);

// The largest size between two, on whole steps, at which the text fits into this room.
float FittingSize(LetteringPlan plan, float smallest, Vec2 room) {
    const auto fits = [&](float size) {
        plan.size = size;
        const Vec2 needed = Lettering::Measure(plan);
        return needed.x <= room.x && needed.y <= room.y;
    };
    const float largest = plan.size;
    if (largest <= smallest || fits(largest)) return largest;
    int steps = int(largest - smallest), tooLarge = 0;  // Counted downwards from the largest.
    while (steps - tooLarge > 1) {
        const int middle = (steps + tooLarge) / 2;
        (fits(largest - float(middle)) ? steps : tooLarge) = middle;
    }
    return steps == int(largest - smallest) ? smallest : largest - float(steps);
}

// The narrowest room in which the text is no higher than this.
float EvenWidth(LetteringPlan plan, float height) {
    float tooNarrow = 0, enough = plan.width;
    while (enough - tooNarrow > 8) {
        plan.width = (tooNarrow + enough) / 2;
        const Vec2 needed = Lettering::Measure(plan);
        (needed.x <= plan.width && needed.y <= height ? enough : tooNarrow) = plan.width;
    }
    return enough;
}

// The text with a new line at this place; the blank there gives way to it.
std::string PartedAt(std::string text, std::size_t at) {
    for (const std::string_view blank : {" ", "\u200B"})
        if (text.compare(at, blank.size(), blank) == 0) text.erase(at, blank.size());
    return text.insert(at, "\n");
}

// Makes the lines about equally long, and no more than there have to be. Of two lines the first one ends with
// a sentence, if that makes neither much longer: "Your sofa is here. / Have a look!" reads better than "Your
// sofa is / here. Have a look!" A Chinese comma will do as well, or the line might end inside a word.
void MakeEven(LetteringPlan& plan) {
    constexpr float muchLonger = 1.35f;
    const float height = Lettering::Measure(plan).y, room = plan.width;
    if (height < plan.size * 2) return;  // A single line.
    plan.width = EvenWidth(plan, height);
    if (height > plan.size * 3) return;  // More than two.
    const std::string text = plan.text;
    float longest = std::min(plan.width * muchLonger, room);
    for (const std::string_view end : {". ", "! ", "? ", "。", "！", "？", "，"})
        for (auto at = text.find(end); at != text.npos; at = text.find(end, at + 1)) {
            LetteringPlan parted = plan;
            parted.text = PartedAt(text, at + end.size() - end.ends_with(' '));
            parted.width = longest;
            const Vec2 needed = Lettering::Measure(parted);
            if (needed.x > longest || needed.y > height) continue;
            longest = needed.x;
            plan = parted;
        }
}

}  // namespace

// Everything that decides where the letters lie, and what came of it.
struct Label::Setting {
    LetteringPlan plan;
    float smallest;
    Vec2 room;
    std::shared_ptr<Lettering> lettering;
};

LetteringPlan Label::Plan(float width) const {
    const float wanted = size > 0 ? size : TextStyle::Find(style).size;
    return {text,  style,       wanted,           width, lineSpacing, letterSpacing,
            align, wordSpacing, paragraphSpacing, font,  isPlain};
}

const Label::Setting& Label::Set() const {
    const UIRect* rectangle = Owner().Rectangle();
    const Vec2 room = rectangle ? rectangle->Size() : Vec2{};
    LetteringPlan plan = Plan(wraps ? room.x : 0);
    if (setting_ && setting_->plan == plan && setting_->smallest == smallest && setting_->room == room)
        return *setting_;

    setting_ = std::make_shared<Setting>(Setting{plan, smallest, room, nullptr});
    if (smallest > 0 && room.x > 0 && room.y > 0) plan.size = FittingSize(plan, smallest, room);
    if (plan.width > 0 && (evenLines || align == TextAlign::Center)) MakeEven(plan);
    setting_->lettering = Lettering::Of(plan);
    return *setting_;
}

Vec2 Label::PreferredSize(float width) const { return Lettering::Of(Plan(width))->size; }

bool Label::Fits() const {
    const Setting& setting = Set();
    LetteringPlan plan = setting.plan;
    if (smallest > 0) plan.size = std::min(plan.size, smallest);
    const Vec2 needed = Lettering::Measure(plan);
    return needed.x <= setting.room.x && needed.y <= setting.room.y;
}

Rect Label::Bounds() const {
    if (Owner().Rectangle()) return Owner().Rectangle()->Area();
    const Vec2 size = Set().lettering->size;
    return {-size.x / 2, -size.y / 2, size.x, size.y};
}

// The upper left corner of the text's block in the label's rectangle.
static Vec2 BlockStart(const Label& label, Vec2 block) {
    const Rect room = label.Bounds();
    const float x = label.align == TextAlign::Left ? 0 : label.align == TextAlign::Right ? 1 : 0.5f;
    const float y = label.place == TextPlace::Top ? 0 : label.place == TextPlace::Bottom ? 1 : 0.5f;
    return {room.x + (room.width - block.x) * x, room.Top() - (room.height - block.y) * y};
}

std::vector<Rect> Label::Characters() const {
    const Lettering& lettering = *Set().lettering;
    const Vec2 start = BlockStart(*this, lettering.size);
    std::vector<Rect> characters = lettering.characters;
    for (Rect& character : characters)
        character = {character.x + start.x, character.y + start.y, character.width, character.height};
    return characters;
}

Rect Label::EdgeOf(std::size_t character) const {
    const Lettering& lettering = *Set().lettering;
    const auto& characters = lettering.characters;
    const Rect edge = character < characters.size() ? characters[character] : lettering.end;
    const Vec2 start = BlockStart(*this, lettering.size);
    return {edge.x + start.x, edge.y + start.y, 0, edge.height};
}

std::string Label::LinkAt(Vec2 point) const {
    const Lettering& lettering = *Set().lettering;
    const Vec2 inBlock = point - BlockStart(*this, lettering.size);
    for (const auto& link : lettering.links)
        for (const Rect& character : link.characters)
            if (character.Contains(inBlock)) return link.address;
    return {};
}

// While a text grows or shrinks on the screen, it keeps the picture that it has: a new one for each frame
// would cost too much, and nobody reads it yet. Once it rests, it is drawn sharply.
float Label::Resolution(const Painter& painter) {
    constexpr int restsAfter = 12;  // A button that breathes stands still for ten.
    const float wanted = painter.PixelsPerUnit(), resting = painter.RestingPixelsPerUnit();
    ++steadyFrames_;
    if (std::abs(wanted - wantedResolution_) >= wanted * 0.001f) {
        wantedResolution_ = wanted;
        steadyFrames_ = 0;
    }
    if (resolution_ == 0) resolution_ = wanted > resting * 0.5f && wanted < resting * 1.5f ? resting : wanted;
    const bool isFarOff = wanted > resolution_ * 2 || wanted < resolution_ * 0.4f;
    if (isFarOff || steadyFrames_ >= restsAfter) resolution_ = wanted;
    return resolution_;
}

void Label::Paint(Painter& painter) {
    if (text.empty() || colour.a <= 0 || painter.PixelsPerUnit() <= 0) return;
    Lettering& lettering = *Set().lettering;
    const Vec2 start = BlockStart(*this, lettering.size);
    if (!painter.Sees({start.x, start.y - lettering.size.y, lettering.size.x, lettering.size.y})) return;

    for (const auto& [sprite, where] : lettering.insets)
        if (const Sprite* inset = Atlases::Find(sprite))
            painter.Draw(*inset, {start.x + where.x, start.y + where.y, where.width, where.height},
                         Colour().WithAlpha(colour.a));

    const auto& [resolution, picture, where] = lettering.Draw(Resolution(painter));
    Vec2 corner = start + Vec2{where.x, where.y};
    // Sharp letters lie on whole pixels; on its way somewhere a text would stutter there.
    const Vec3 at = Owner().Position();
    const bool rests = std::exchange(lastSeenAt_, at).value_or(at) == at;
    if (rests && std::abs(resolution / painter.PixelsPerUnit() - 1) < 0.001f)
        corner = painter.OnWholePixel(corner);
    const Rect place{corner.x, corner.y, where.width, where.height};
    if (letterPlace_)
        PaintLetters(painter, picture, place);
    else
        painter.Draw(picture, place, colour);
}

void Label::PaintLetters(Painter& painter, const Sprite& picture, const Rect& where) {
    const auto characters = Characters();
    const float outline = TextStyle::Find(style).outlineWidth;
    const Vec2 scale{picture.size.x / where.width, picture.size.y / where.height};
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const Rect& r = characters[i];
        const float left = std::max(r.x - outline, where.x),
                    right = std::min(r.Right() + outline, where.Right());
        const float bottom = std::max(r.y - outline, where.y), top = std::min(r.Top() + outline, where.Top());
        if (left >= right || bottom >= top) continue;
        PaintVertex corners[] = {{{left, top}}, {{right, top}}, {{right, bottom}}, {{left, bottom}}};
        for (PaintVertex& corner : corners)
            corner = {letterPlace_(i, corner.at),
                      {(corner.at.x - where.x) * scale.x, (where.Top() - corner.at.y) * scale.y},
                      colour};
        const int order[] = {0, 1, 2, 2, 3, 0};
        painter.DrawTriangles(picture.texture, corners, order);
    }
}
