#include "engine/draw/Lettering.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <future>
#include <map>
#include <optional>
#include <unordered_map>

#include "engine/draw/Texture.h"

namespace {

template <auto release>
struct Release {
    template <class T>
    void operator()(T* object) const {
        release(object);
    }
};
using Surface = std::unique_ptr<cairo_surface_t, Release<cairo_surface_destroy>>;
using Cairo = std::unique_ptr<cairo_t, Release<cairo_destroy>>;
using Attributes = std::unique_ptr<PangoAttrList, Release<pango_attr_list_unref>>;
using Font = std::unique_ptr<PangoFontDescription, Release<pango_font_description_free>>;

// Letters are laid out without regard to pixels, so that a text has the same lines at every resolution.
PangoContext* MakeContext() {
    PangoFontMap* fonts = pango_cairo_font_map_new();
    PangoContext* context = pango_font_map_create_context(fonts);
    g_object_unref(fonts);
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    pango_cairo_context_set_font_options(context, options);
    cairo_font_options_destroy(options);
    pango_cairo_context_set_resolution(context, 72);
    pango_context_set_round_glyph_positions(context, false);
    pango_context_set_language(context, pango_language_from_string("en"));  // Not the device's.
    return context;
}

Rect Around(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Top(), b.Top()) - y};
}

// What a line takes, in sizes of its letters: so much above the ground line, and so much in all. Every font
// has measures of its own; if each kept them, the words on a button would move up and down with the language.
constexpr float ascent = 1, lineHeight = 1.25f;

// Pango lays all texts out at this size, and their measures and pictures are scaled: it would look for its
// fonts anew at each other size, for longer than a millisecond.
constexpr float layoutSize = 64;

std::future<void> warming;  // Once over, `context` is there.
PangoContext* context = nullptr;

PangoContext* Context() {
    Lettering::EndWarmUp();
    if (!context) context = MakeContext();
    return context;
}

void Add(PangoAttrList* attributes, PangoAttribute* attribute, std::size_t from, std::size_t to) {
    attribute->start_index = guint(from);
    attribute->end_index = guint(to);
    pango_attr_list_insert(attributes, attribute);
}

void AddColour(PangoAttrList* attributes, const Colour& colour, std::size_t from, std::size_t to) {
    const auto wide = [](float share) { return guint16(std::clamp(share, 0.0f, 1.0f) * 65535); };
    Add(attributes, pango_attr_foreground_new(wide(colour.r), wide(colour.g), wide(colour.b)), from, to);
    // An alpha of 0 means "none said" to Pango.
    Add(attributes, pango_attr_foreground_alpha_new(std::max<guint16>(wide(colour.a), 1)), from, to);
}

// A text without its tags, and what they said. Places are bytes of the text.
struct TagFreeText {
    struct Link {
        std::string address;
        std::size_t from, to;
    };
    struct Inset {
        SpriteName sprite;
        Vec2 size;
        std::size_t at;
    };
    std::string plain;
    std::vector<Link> links;
    std::vector<Inset> insets;
};

// Takes the tags out of a text, and notes what they change in how it looks. What only looks like one stays.
class TagReader {
public:
    TagReader(std::string_view text, float size, float unit, PangoAttrList* attributes)
        : rest_(text), size_(size), unit_(unit), attributes_(attributes) {}

    TagFreeText Read() {
        while (!rest_.empty()) {
            const auto tag = rest_.find('<');
            Take(std::min(tag, rest_.size()));
            if (!rest_.empty() && !ReadColour() && !ReadLink() && !ReadInset()) Take(1);
        }
        while (!colours_.empty()) EndColour();
        return std::move(text_);
    }

private:
    void Take(std::size_t letters) {
        text_.plain += rest_.substr(0, letters);
        rest_.remove_prefix(letters);
    }
    // The tag that begins here, without its bracket and this beginning; none for any other.
    std::optional<std::string_view> Tag(std::string_view beginning) const {
        const auto end = rest_.find('>');
        if (!rest_.starts_with(beginning) || end == rest_.npos) return {};
        return rest_.substr(beginning.size(), end - beginning.size());
    }
    void Leave() { rest_.remove_prefix(rest_.find('>') + 1); }

    bool ReadColour() {
        Colour colour;
        if (Tag("</color") == "" && !colours_.empty()) {
            EndColour();
        } else if (const auto tag = Tag("<color="); tag && ::ReadColour(*tag, colour)) {
            colours_.push_back({colour, text_.plain.size()});
        } else {
            return false;
        }
        Leave();
        return true;
    }
    void EndColour() {
        AddColour(attributes_, colours_.back().first, colours_.back().second, text_.plain.size());
        colours_.pop_back();
    }

    // <a href=https://example.org>our page</a>
    bool ReadLink() {
        auto& links = text_.links;
        if (Tag("</a") == "" && !links.empty() && links.back().to == 0) {
            links.back().to = text_.plain.size();
            AddColour(attributes_, Colour::Hex(0x3CA74B), links.back().from, links.back().to);
        } else if (const auto tag = Tag("<a href="); tag && !tag->empty() &&
                                                     tag->find_first_of(" \t\n") == tag->npos &&
                                                     rest_.find("</a>") != rest_.npos) {
            links.push_back({std::string(*tag), text_.plain.size(), 0});
        } else {
            return false;
        }
        Leave();
        return true;
    }

    // <quad name=UICommonAtlas/icon_coin size=30 width=1 />: so high, and so many times as wide. A size in
    // per cent is that of the letters.
    bool ReadInset() {
        const auto tag = Tag("<quad name=");
        const auto size = tag ? tag->find(" size=") : std::string_view::npos;
        const auto width = size == std::string_view::npos ? size : tag->find(" width=", size);
        if (width == std::string_view::npos || !tag->ends_with(" /")) return false;
        const auto number = [&](std::size_t at, float whole) {
            char* end = nullptr;
            const float value = std::strtof(tag->data() + at, &end);
            return *end == '%' ? value / 100 * whole : value;
        };
        const float height = number(size + 6, size_);
        const Vec2 room{height * number(width + 7, 1), height};
        if (room.x <= 0 || room.y <= 0) return false;

        constexpr std::string_view placeholder = "\uFFFC";
        const std::size_t at = text_.plain.size();
        text_.insets.push_back({tag->substr(0, size), room, at});
        text_.plain += placeholder;
        const PangoRectangle ink{},
            logical{0, int(-height * unit_), int(room.x * unit_), int(height * unit_)};
        Add(attributes_, pango_attr_shape_new(&ink, &logical), at, text_.plain.size());
        Leave();
        return true;
    }

    std::string_view rest_;
    const float size_, unit_;  // Of the letters; and how much Pango takes for 1.
    PangoAttrList* attributes_;
    TagFreeText text_;
    std::vector<std::pair<Colour, std::size_t>> colours_;  // Open ones, with their beginnings.
};

// Sets its text in lines, ready to be measured and drawn.
class Layout {
public:
    Layout(PangoContext* context, const LetteringPlan& plan, const TextStyle& style, PangoWrapMode wrap);
    ~Layout() { g_object_unref(layout_); }
    Layout(const Layout&) = delete;

    PangoLayout* Get() const { return layout_; }
    // In units, y pointing down; where nothing is drawn, but the letters have their room.
    Rect Room() const;
    Rect Ink() const;
    // The rooms of the characters that begin at these bytes of the text, and where the next one would stand.
    std::vector<Rect> Characters(const std::vector<std::size_t>& breaks) const;
    const TagFreeText& Text() const { return text_; }
    // Does it with each line, the pen being where the line begins.
    void Draw(cairo_t* cairo, void (*draw)(cairo_t* cairo, PangoLayoutLine* line)) const;

private:
    struct Line {
        PangoLayoutLine* line;
        float ground;    // Where the letters stand,
        Rect room, ink;  // and what they take.
    };
    void SetLines(const LetteringPlan& plan);
    void SpreadDigits(PangoContext* context, const TextStyle& style, const std::string& text,
                      PangoAttrList* attributes);

    const float size_, unit_;  // Of the letters; and how much Pango takes for 1.
    PangoLayout* layout_;
    TagFreeText text_;
    std::vector<Line> lines_;
    float gapBefore_ = 0, gapBehind_ = 0;  // What Pango leaves out at both ends of a line.
};

// Chooses the shapes of the language, and where its lines may end; Pango would break some of them behind any
// syllable. Korean has blanks between its words, and so has Japanese between its phrases, if of no width:
// there a line ends nowhere else. Japanese without any is a single phrase, or if it is longer than those are,
// a player's: that may end where it likes. So may what is longer than any word: the path of a folder.
void SpeakLanguage(const std::string& language, const std::string& text, PangoAttrList* attributes) {
    constexpr std::string_view narrowBlank = "\u200B";
    constexpr std::size_t longestPhrase = 40, longestWord = 48;  // In bytes; a character takes three.
    if (language.empty()) return;
    Add(attributes, pango_attr_language_new(pango_language_from_string(language.c_str())), 0, text.size());
    const bool isMarked =
        language == "ja" && (text.size() <= longestPhrase || text.find(narrowBlank) != text.npos);
    if (language != "ko" && !isMarked) return;
    const auto behind = [&](std::size_t blank, std::size_t length) {
        return blank == text.npos ? text.size() : blank + length;
    };
    for (std::size_t begin = 0, end; begin < text.size(); begin = end) {
        // The blank stays on the line of its word.
        end = behind(text.find_first_of(" \n", begin), 1);
        if (isMarked) end = std::min(end, behind(text.find(narrowBlank, begin), narrowBlank.size()));
        if (end > begin + 1 && end - begin <= longestWord)
            Add(attributes, pango_attr_allow_breaks_new(false), begin, end);
    }
}

// Letters and answers come from outside, and each character takes time and memory. Nobody reads on behind
// this.
std::string Readable(const std::string& text) {
    std::size_t end = 20'000;
    if (text.size() <= end) return text;
    while ((text[end] & 0xC0) == 0x80) --end;  // Not in the middle of a character.
    return text.substr(0, end);
}

Layout::Layout(PangoContext* context, const LetteringPlan& plan, const TextStyle& style, PangoWrapMode wrap)
    : size_(std::max(plan.size, 1.0f)),
      unit_(layoutSize / size_ * PANGO_SCALE),
      layout_(pango_layout_new(context)) {
    const Font font(pango_font_description_new());
    const std::string& family = plan.font.family.empty() ? style.family : plan.font.family;
    pango_font_description_set_family(font.get(), family.c_str());
    pango_font_description_set_weight(font.get(), PangoWeight(style.weight));
    pango_font_description_set_absolute_size(font.get(), layoutSize * PANGO_SCALE);
    pango_layout_set_font_description(layout_, font.get());

    const Attributes attributes(pango_attr_list_new());
    text_ = plan.isPlain ? TagFreeText{Readable(plan.text), {}, {}}
                         : TagReader(Readable(plan.text), plan.size, unit_, attributes.get()).Read();
    const std::string& plain = text_.plain;
    if (plan.letterSpacing != 0)
        Add(attributes.get(), pango_attr_letter_spacing_new(int(plan.letterSpacing * unit_)), 0,
            plain.size());
    if (plan.wordSpacing != 0)
        for (std::size_t i = 0; i < plain.size(); ++i)
            if (plain[i] == ' ')
                Add(attributes.get(),
                    pango_attr_letter_spacing_new(int((plan.letterSpacing + plan.wordSpacing) * unit_)), i,
                    i + 1);
    if (style.evenDigits) SpreadDigits(context, style, plain, attributes.get());
    SpeakLanguage(plan.font.language, plain, attributes.get());
    pango_layout_set_attributes(layout_, attributes.get());
    pango_layout_set_text(layout_, plain.data(), int(plain.size()));
    pango_layout_set_alignment(layout_, plan.align == TextAlign::Left    ? PANGO_ALIGN_LEFT
                                        : plan.align == TextAlign::Right ? PANGO_ALIGN_RIGHT
                                                                         : PANGO_ALIGN_CENTER);
    pango_layout_set_wrap(layout_, wrap);
    // A thousandth more, so that a text still fits into the width that it was measured to have.
    if (plan.width > 0) pango_layout_set_width(layout_, int(std::ceil((plan.width + 0.001f) * unit_)));
    SetLines(plan);
}

void Layout::SetLines(const LetteringPlan& plan) {
    PangoLayoutIter* place = pango_layout_get_iter(layout_);
    float ground = ascent * size_;
    do {
        PangoLayoutLine* line = pango_layout_iter_get_line_readonly(place);
        PangoRectangle ink, room;
        pango_layout_iter_get_line_extents(place, &ink, &room);
        if (!lines_.empty())
            ground += lineHeight * size_ * plan.lineSpacing +
                      (line->is_paragraph_start ? plan.paragraphSpacing : 0);
        const float lowered = ground - pango_layout_iter_get_baseline(place) / unit_;
        lines_.push_back({line,
                          ground,
                          {room.x / unit_, ground - ascent * size_, room.width / unit_, lineHeight * size_},
                          {ink.x / unit_, ink.y / unit_ + lowered, ink.width / unit_, ink.height / unit_}});
    } while (pango_layout_iter_next_line(place));
    pango_layout_iter_free(place);
}

Rect Layout::Room() const {
    Rect all = lines_.front().room;
    for (const Line& line : lines_) all = Around(all, line.room);
    return {all.x - gapBefore_, all.y, all.width + gapBefore_ + gapBehind_, all.height};
}

Rect Layout::Ink() const {
    Rect all = lines_.front().ink;
    for (const Line& line : lines_) all = Around(all, line.ink);
    return all;
}

// Which of the characters that begin at these bytes holds this one.
std::size_t CharacterAt(const std::vector<std::size_t>& breaks, std::size_t byte) {
    return std::size_t(std::ranges::upper_bound(breaks, byte) - breaks.begin()) - 1;
}

// In one walk: Pango would look for each of them from the start, and take a minute for a long letter.
std::vector<Rect> Layout::Characters(const std::vector<std::size_t>& breaks) const {
    std::vector<std::optional<Rect>> rooms(breaks.size());
    auto line = lines_.begin();
    PangoLayoutIter* place = pango_layout_get_iter(layout_);
    do {
        while (line->line != pango_layout_iter_get_line_readonly(place)) ++line;
        std::optional<Rect>& room =
            rooms[CharacterAt(breaks, std::size_t(pango_layout_iter_get_index(place)))];
        PangoRectangle r;
        pango_layout_iter_get_char_extents(place, &r);
        const Rect part{r.x / unit_, line->room.y, r.width / unit_, line->room.height};
        room = room ? Around(*room, part) : part;
    } while (pango_layout_iter_next_char(place));
    pango_layout_iter_free(place);

    PangoRectangle end;
    pango_layout_index_to_pos(layout_, int(breaks.back()), &end);
    rooms.back() = {end.x / unit_, lines_.back().room.y, 0, lines_.back().room.height};
    std::vector<Rect> all;
    for (const auto& room : rooms) all.push_back(room.value_or(Rect()));
    return all;
}

void Layout::Draw(cairo_t* cairo, void (*draw)(cairo_t* cairo, PangoLayoutLine* line)) const {
    for (const Line& line : lines_) {
        cairo_save(cairo);
        cairo_translate(cairo, line.room.x, line.ground);
        cairo_scale(cairo, size_ / layoutSize, size_ / layoutSize);
        cairo_move_to(cairo, 0, 0);
        draw(cairo, line.line);
        cairo_restore(cairo);
    }
}

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

// How much room each digit lacks to be as wide as most are, as a share of the letters' size. The widest ones
// come closer to their neighbours, or else all numbers would stand wide apart.
const std::array<float, 10>& DigitGaps(PangoContext* context, TextStyle style) {
    static std::map<std::pair<std::string, int>, std::array<float, 10>> known;
    const auto [entry, isNew] = known.try_emplace({style.family, style.weight});
    std::array<float, 10>& gaps = entry->second;
    if (!isNew) return gaps;
    constexpr float size = 100;
    style.evenDigits = false;
    for (int i = 0; i < 10; ++i)
        gaps[i] = Layout(context, {std::to_string(i), "", size}, style, PANGO_WRAP_WORD).Room().width / size;
    std::array<float, 10> widths = gaps;
    std::ranges::sort(widths);
    for (float& gap : gaps) gap = widths[4] - gap;
    return gaps;
}

// Gives all digits the same room: few fonts with round letters have such digits of their own.
void Layout::SpreadDigits(PangoContext* context, const TextStyle& style, const std::string& text,
                          PangoAttrList* attributes) {
    const auto& gaps = DigitGaps(context, style);
    const auto gapAt = [&](std::size_t i) { return IsDigit(text[i]) ? gaps[text[i] - '0'] * size_ : 0; };
    for (std::size_t i = 0; i < text.size(); ++i)
        if (gapAt(i) != 0) Add(attributes, pango_attr_letter_spacing_new(int(gapAt(i) * unit_)), i, i + 1);
    if (text.empty() || text.find('\n') != text.npos) return;
    gapBefore_ = gapAt(0) / 2;
    gapBehind_ = gapAt(text.size() - 1) / 2;
}

void SetSource(cairo_t* cairo, const Colour& colour) {
    cairo_set_source_rgba(cairo, colour.r, colour.g, colour.b, colour.a);
}

// Three passes of averaging over the neighbours in each direction come close to a soft shadow.
void Blur(std::vector<std::uint8_t>& values, int width, int height, int radius) {
    std::vector<std::uint8_t> line(std::size_t(std::max(width, height)));
    const auto smooth = [&](std::uint8_t* first, int count, int step) {
        int sum = 0;
        for (int i = 0; i < std::min(radius, count); ++i) sum += first[i * step];
        for (int i = 0; i < count; ++i) {
            if (i + radius < count) sum += first[(i + radius) * step];
            if (i - radius > 0) sum -= first[(i - radius - 1) * step];
            line[std::size_t(i)] = std::uint8_t(sum / (2 * radius + 1));
        }
        for (int i = 0; i < count; ++i) first[i * step] = line[std::size_t(i)];
    };
    for (int pass = 0; pass < 3 && radius > 0; ++pass) {
        for (int y = 0; y < height; ++y) smooth(&values[std::size_t(y) * width], width, 1);
        for (int x = 0; x < width; ++x) smooth(&values[std::size_t(x)], height, width);
    }
}

// Puts a soft copy of what is drawn below it.
void DrawShadow(cairo_surface_t* surface, const TextStyle& style, float pixels) {
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface),
              height = cairo_image_surface_get_height(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    std::vector<std::uint8_t> shape(std::size_t(width) * height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            shape[std::size_t(y) * width + x] = cairo_image_surface_get_data(surface)[y * stride + x * 4 + 3];
    Blur(shape, width, height, int(std::lround(style.shadowBlur * pixels / 2)));

    const Surface mask(cairo_image_surface_create(CAIRO_FORMAT_A8, width, height));
    const int maskStride = cairo_image_surface_get_stride(mask.get());
    for (int y = 0; y < height; ++y)
        std::copy_n(&shape[std::size_t(y) * width], width,
                    cairo_image_surface_get_data(mask.get()) + y * maskStride);
    cairo_surface_mark_dirty(mask.get());
    const Cairo cairo(cairo_create(surface));
    cairo_set_operator(cairo.get(), CAIRO_OPERATOR_DEST_OVER);
    SetSource(cairo.get(), style.shadow);
    cairo_mask_surface(cairo.get(), mask.get(), style.shadowOffset.x * pixels,
                       -style.shadowOffset.y * pixels);
}

// Cairo's colours are premultiplied and stand in another order. Transparent pixels take the colour of the
// letters' edge, or filtering would pull a dark rim out of them.
Pixels Convert(cairo_surface_t* surface, const Colour& edge) {
    cairo_surface_flush(surface);
    Pixels pixels{cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface), {}};
    pixels.rgba.resize(std::size_t(pixels.width) * pixels.height * 4);
    const std::uint8_t empty[] = {std::uint8_t(edge.r * 255), std::uint8_t(edge.g * 255),
                                  std::uint8_t(edge.b * 255), 0};
    std::uint8_t* to = pixels.rgba.data();
    for (int y = 0; y < pixels.height; ++y) {
        const unsigned char* from = cairo_image_surface_get_data(surface) +
                                    std::ptrdiff_t(y) * cairo_image_surface_get_stride(surface);
        for (int x = 0; x < pixels.width; ++x, from += 4, to += 4) {
            const int alpha = from[3];
            if (alpha == 0) {
                std::copy_n(empty, 4, to);
                continue;
            }
            for (int c = 0; c < 3; ++c)
                to[c] = std::uint8_t(std::min(255, (from[2 - c] * 255 + alpha / 2) / alpha));
            to[3] = std::uint8_t(alpha);
        }
    }
    return pixels;
}

struct PlanHash {
    std::size_t operator()(const LetteringPlan& plan) const {
        const std::hash<std::string> text;
        const std::hash<float> number;
        return text(plan.text) * 31 + text(plan.style) * 7 + number(plan.size) * 3 + number(plan.width);
    }
};

// Texts that no label shows any more are kept until so many pixels have gathered.
constexpr std::size_t keptPixels = 4'000'000;
std::unordered_map<LetteringPlan, std::shared_ptr<Lettering>, PlanHash> kept;
std::size_t drawnPixels = 0;

void ForgetUnused() {
    std::erase_if(kept, [](const auto& entry) { return entry.second.use_count() == 1; });
    drawnPixels = 0;
}

}  // namespace

void Lettering::WarmUp() {
    if (context || warming.valid()) return;
    warming = std::async(std::launch::async, [] {
        context = MakeContext();
        Layout(context, {"Ag1", "", 32}, {}, PANGO_WRAP_WORD).Room();
    });
}

void Lettering::EndWarmUp() {
    if (warming.valid()) warming.get();
}

void Lettering::ClearCache() { kept.clear(); }

std::vector<std::size_t> Lettering::Breaks(const std::string& text) {
    std::vector<PangoLogAttr> marks(std::size_t(g_utf8_strlen(text.c_str(), -1)) + 1);
    pango_get_log_attrs(text.c_str(), int(text.size()), -1, pango_language_from_string("en"), marks.data(),
                        int(marks.size()));
    std::vector<std::size_t> breaks;
    const char* at = text.c_str();
    for (const PangoLogAttr& mark : marks) {
        if (mark.is_cursor_position || !*at) breaks.push_back(std::size_t(at - text.c_str()));
        if (*at) at = g_utf8_next_char(at);
    }
    return breaks;
}

Vec2 Lettering::Measure(const LetteringPlan& plan) {
    return Layout(Context(), plan, TextStyle::Find(plan.style), PANGO_WRAP_WORD).Room().Size();
}

std::shared_ptr<Lettering> Lettering::Of(const LetteringPlan& plan) {
    std::shared_ptr<Lettering>& lettering = kept[plan];
    if (lettering) return lettering;
    lettering = std::make_shared<Lettering>();
    const Layout layout(Context(), plan, TextStyle::Find(plan.style), PANGO_WRAP_WORD_CHAR);
    const Rect room = layout.Room();
    lettering->plan_ = plan;
    lettering->size = room.Size();
    // From the layout, where y points down, to the block.
    const auto place = [&](const Rect& r) { return Rect{r.x - room.x, room.y - r.Top(), r.width, r.height}; };
    const auto breaks = Breaks(pango_layout_get_text(layout.Get()));
    auto& characters = lettering->characters;
    for (const Rect& character : layout.Characters(breaks)) characters.push_back(place(character));
    lettering->end = characters.back();
    characters.pop_back();
    for (const auto& [address, from, to] : layout.Text().links) {
        Link& link = lettering->links.emplace_back(Link{address, {}});
        for (std::size_t i = 0; i < characters.size(); ++i)
            if (breaks[i] >= from && breaks[i] < to) link.characters.push_back(characters[i]);
    }
    for (const auto& [sprite, size, at] : layout.Text().insets) {
        const Rect& r = characters[CharacterAt(breaks, at)];
        lettering->insets.push_back({sprite, {r.x, r.Center().y - size.y / 2, size.x, size.y}});
    }
    return lettering;
}

const Lettering::Picture& Lettering::Draw(float pixelsPerUnit) {
    const auto drawn = std::ranges::find(pictures_, pixelsPerUnit, &Picture::pixelsPerUnit);
    if (drawn != pictures_.end()) return *drawn;
    if (pictures_.size() > 1) pictures_.erase(pictures_.begin());

    const TextStyle& style = TextStyle::Find(plan_.style);
    const Layout layout(Context(), plan_, style, PANGO_WRAP_WORD_CHAR);
    const Rect room = layout.Room(), ink = layout.Ink();
    const bool hasShadow = style.shadow.a > 0;
    const float shadowReach = hasShadow ? style.shadowBlur * 2 + std::max(std::abs(style.shadowOffset.x),
                                                                          std::abs(style.shadowOffset.y))
                                        : 0;
    const float reach = style.outlineWidth + shadowReach + 1 / pixelsPerUnit;
    // The picture's upper left corner lies on a whole pixel when that of the block does.
    const int left = int(std::floor((ink.x - room.x - reach) * pixelsPerUnit));
    const int top = int(std::floor((ink.y - room.y - reach) * pixelsPerUnit));
    const int width = int(std::ceil((ink.Right() - room.x + reach) * pixelsPerUnit)) - left;
    const int height = int(std::ceil((ink.Top() - room.y + reach) * pixelsPerUnit)) - top;

    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Cairo cairo(cairo_create(surface.get()));
    cairo_translate(cairo.get(), -left, -top);
    cairo_scale(cairo.get(), pixelsPerUnit, pixelsPerUnit);
    cairo_translate(cairo.get(), -room.x, -room.y);
    if (style.outlineWidth > 0 && style.outline.a > 0) {
        layout.Draw(cairo.get(), pango_cairo_layout_line_path);
        cairo_set_line_join(cairo.get(), CAIRO_LINE_JOIN_ROUND);
        cairo_set_line_width(cairo.get(), style.outlineWidth * 2);
        SetSource(cairo.get(), style.outline);
        cairo_stroke(cairo.get());
    }
    SetSource(cairo.get(), style.colour);
    layout.Draw(cairo.get(), pango_cairo_show_layout_line);
    if (hasShadow) DrawShadow(surface.get(), style, pixelsPerUnit);

    const Colour& edge = hasShadow ? style.shadow : style.outlineWidth > 0 ? style.outline : style.colour;
    const Rect where{left / pixelsPerUnit, -(top + height) / pixelsPerUnit, width / pixelsPerUnit,
                     height / pixelsPerUnit};
    pictures_.push_back({pixelsPerUnit, Sprite::Whole(Texture::Make(Convert(surface.get(), edge))), where});
    drawnPixels += std::size_t(width) * height;
    if (drawnPixels > keptPixels) ForgetUnused();
    return pictures_.back();
}
