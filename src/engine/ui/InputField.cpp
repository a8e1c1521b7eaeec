/*
 * Edits a UTF-8 text that a label shows, with at most one field open at a time. Typing, erasing
 * and `Set` go through Change, which alters the text, moves the caret, renews the label and tells
 * listeners last. The caret is a byte offset while the label counts characters, so
 * Lettering::Breaks translates between the two. LateFrame closes the open field when another
 * object is touched, or else lays its marks over the label.
 */
#include "engine/ui/InputField.h"

#include <glib.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/draw/Lettering.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/WindowEvents.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(InputField);

Ref<InputField> current;

// A letter beyond the first 65536 takes two units; its bytes begin with 1111.
int Units(std::string_view text) {
    int units = 0;
    // Following bytes, 10xxxxxx, count nothing: an a, a two-byte letter and a four-byte one make 1
    // + 1 + 2 = 4.
    for (const unsigned char byte : text) units += (byte & 0xC0) != 0x80 ? byte >= 0xF0 ? 2 : 1 : 0;
    return units;
}

// A plainly coloured rectangle over the text.
SceneObject& MakeMark(const char* name, SceneObject& label, const Colour& colour) {
    SceneObject& mark = SceneObject::Make(name, &label);
    mark.Add<UIRect>();
    auto& image = mark.Add<Image>();
    image.colour = colour;
    image.catchesTouch = false;
    return mark;
}

void Lay(SceneObject& mark, const Rect& where) {
    mark.Rectangle()->SetSize(where.Size());
    mark.SetLocalPosition(where.Center());
}

}  // namespace

void InputField::Created() {
    if (label) label->isPlain = true;
    ShowText();
}

// Letters still being composed stand in the label only: with the caret at 2, abcd and xy show as
// abxycd, while the text stays abcd.
void InputField::ShowText() {
    if (label) label->text = text.substr(0, caret_) + composed_ + text.substr(caret_);
    if (shownIfEmpty) shownIfEmpty->SetActive(text.empty() && composed_.empty());
    GiveRoom();
}

void InputField::GiveRoom() {
    const auto* view = Owner().Get<ScrollView>();
    UIRect* room = view && label ? label->Owner().Rectangle() : nullptr;
    if (room)
        room->SetSize(
            {room->Size().x, std::max(label->PreferredSize(room->Size().x).y, view->View().height)});
}

void InputField::Set(const std::string& wanted) {
    if (wanted != text) Change(0, text.size(), wanted);
}

// ---- Open and closed ----

InputField* InputField::Current() { return current.Get(); }

void InputField::Open(bool replacesAll) {
    if (!IsRunning()) return;
    // Closing empties `current`, so marks are then made for this field; if it was open already, it
    // keeps those it has.
    if (current && current != this) current->Close();
    if (!current && label) {
        caretMark_ = &MakeMark("Caret", label->Owner(), TextStyle::Find(label->style).colour);
        chosenMark_ = &MakeMark("Chosen", label->Owner(), Colour::Hex(0x5AD0C3).WithAlpha(0.35f));
        WindowEvents::BeginTyping(LocalToScreen(label->Owner(), label->Bounds().Center()));
    }
    current = this;
    MoveTo(text.size());
    // Has to follow MoveTo, which ends any choice.
    isAllChosen_ = replacesAll && !text.empty();
    isTapped_ = false;
}

// Letters still being composed are dropped, not taken into the text. Leaves a field that is not
// open as it is, so Hidden may call it at any time.
void InputField::Close() {
    if (current != this) return;
    current = nullptr;
    composed_.clear();
    ShowText();
    WindowEvents::EndTyping();
    for (const auto& mark : {caretMark_, chosenMark_})
        if (mark) mark->Destroy();
}

void InputField::PointerTapped(const PointerEvent& event) {
    if (!IsUsable()) return;
    const bool isFirst = current != this || (isAllChosen_ && !isTapped_);
    // Open clears isTapped_, so it is set afterwards. On one line the first tap chooses all; the
    // second finds isTapped_ set, opens without choosing and moves the caret to the finger.
    Open(isFirst && !severalLines);
    isTapped_ = true;
    if (label && !isAllChosen_) MoveTowards(ScreenToLocal(label->Owner(), event.at));
}

void InputField::LateFrame() {
    if (current != this) return;
    const auto isUsedElsewhere = [this](const Finger& finger) {
        if (finger.phase != Finger::Phase::Down || !Touch::Answers(finger.at)) return false;
        return !Touch::ObjectAt(finger.at)->IsBelow(Owner());
    };
    if (std::ranges::any_of(Touch::Fingers(), isUsedElsewhere)) return Close();
    PlaceMarks();
}

// ---- The caret ----

// The place so many characters further on.
std::size_t InputField::Beside(int steps) const {
    // Breaks are the byte offsets between characters, with both ends: a letter of one byte and one
    // of two give 0, 1, 3, so one step back from 3 is 1. At either end the caret stays.
    const auto places = Lettering::Breaks(text);
    const auto here = std::ranges::lower_bound(places, caret_) - places.begin();
    return places[std::size_t(std::clamp<std::ptrdiff_t>(here + steps, 0, std::ssize(places) - 1))];
}

void InputField::MoveTo(std::size_t place) {
    caret_ = place;
    isAllChosen_ = false;
    restsSince_ = Clock::RealTime();
    hasMoved_ = true;
}

// Between the two characters that are nearest to a point of the label.
void InputField::MoveTowards(Vec2 point) {
    const auto places = Lettering::Breaks(text);
    std::size_t nearest = 0;
    float least = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < places.size(); ++i) {
        const Rect place = label->EdgeOf(i);
        // Another line is further away than anything on this one.
        const float distance = std::abs(place.Center().y - point.y) * 1000 + std::abs(place.x - point.x);
        if (distance < least) least = distance, nearest = i;
    }
    MoveTo(places[nearest]);
}

void InputField::PlaceMarks() {
    if (!caretMark_ || !chosenMark_) return;
    // The label's own text, since it holds the composed letters too.
    const auto places = Lettering::Breaks(label->text);
    const auto characterAt = [&](std::size_t place) {
        return std::size_t(std::ranges::lower_bound(places, place) - places.begin());
    };
    const Rect at = label->EdgeOf(characterAt(caret_ + composed_.size()));
    Lay(*caretMark_, {at.x - 1.5f, at.y + at.height * 0.1f, 3, at.height * 0.8f});
    // Only after a move, or a player who scrolls away would be pulled back in each frame.
    if (std::exchange(hasMoved_, false)) FollowCaret(at);
    constexpr double blink = 1.1;
    // Seen for the first 0.55 of each 1.1 seconds: 1.3 seconds after a move the remainder is 0.2,
    // so it shows.
    const double rests = std::fmod(Clock::RealTime() - restsSince_, blink);
    caretMark_->SetActive(!isAllChosen_ && rests < blink / 2);

    // The same mark serves for a choice and for composed letters; with neither, both ends agree
    // and it is hidden.
    const std::size_t from = isAllChosen_ ? 0 : characterAt(caret_);
    const std::size_t to = isAllChosen_ ? places.size() - 1 : characterAt(caret_ + composed_.size());
    chosenMark_->SetActive(from < to);
    if (from >= to) return;
    // On several lines, all of their length.
    const Rect first = label->EdgeOf(from), last = label->EdgeOf(to), all = label->Bounds();
    const bool isOneLine = first.y == last.y;
    const float left = isOneLine ? first.x : all.x, right = isOneLine ? last.x : all.Right();
    Lay(*chosenMark_, {left, last.y, right - left, first.Top() - last.y});
}

void InputField::FollowCaret(const Rect& caret) {
    auto* view = Owner().Get<ScrollView>();
    if (!view) return;
    const Rect seen = view->View();
    // Brings the caret from the label's coordinates into those of the view. If it reaches from 210
    // to 250 and the view ends at 200, the content moves down by 50.
    const float low = label->Owner().LocalPosition().y + caret.y, high = low + caret.height;
    if (low < seen.y) view->Shift({0, seen.y - low});
    if (high > seen.Top()) view->Shift({0, seen.Top() - high});
}

// ---- Writing ----

void InputField::Press(Key key) {
    if (!composed_.empty()) return;  // The keys still choose among letters.
    switch (key) {
        case Key::Left:
            return MoveTo(isAllChosen_ ? 0 : Beside(-1));
        case Key::Right:
            return MoveTo(isAllChosen_ ? text.size() : Beside(1));
        case Key::Up:
        case Key::Down: {
            if (!label) return;
            const auto places = Lettering::Breaks(text);
            const auto here = std::ranges::lower_bound(places, caret_) - places.begin();
            const Rect at = label->EdgeOf(std::size_t(here));
            return MoveTowards({at.x, at.Center().y + (key == Key::Up ? at.height : -at.height)});
        }
        case Key::Home:
            return MoveTo(0);
        case Key::End:
            return MoveTo(text.size());
        case Key::Backspace:
            // At the start Beside(-1) is the caret itself, so nothing is removed and `changed`
            // stays silent.
            return isAllChosen_ ? Change(0, text.size(), "") : Change(Beside(-1), caret_, "");
        case Key::Delete:
            return isAllChosen_ ? Change(0, text.size(), "") : Change(caret_, Beside(1), "");
        case Key::Enter:
            if (severalLines) return Write("\n");
            // Closed first, so that a listener of `entered` may open this field or another.
            Close();
            return entered();
    }
}

void InputField::Write(const std::string& letters) {
    composed_.clear();
    const std::size_t from = isAllChosen_ ? 0 : caret_, to = isAllChosen_ ? text.size() : caret_;
    // What is about to be replaced does not count: with `longest` 8 and all 8 letters chosen, 8
    // new ones fit.
    const std::string taken = Fitting(letters, text.substr(0, from) + text.substr(to));
    if (!taken.empty()) Change(from, to, taken);
}

void InputField::Compose(const std::string& letters) {
    if (isAllChosen_ && !letters.empty()) Change(0, text.size(), "");
    composed_ = letters;
    ShowText();
}

// What of the letters may stand beside the others: no control signs, nothing refused, and whole characters
// only.
std::string InputField::Fitting(const std::string& letters, const std::string& others) const {
    std::string fitting;
    for (const char *at = letters.c_str(), *next; *at; at = next) {
        // For broken UTF-8 this gives a value above 0x10FFFF; one byte is then skipped and the
        // search for a letter goes on behind it.
        const gunichar letter = g_utf8_get_char_validated(at, -1);
        const bool isLetter = letter < 0x110000;
        next = isLetter ? g_utf8_next_char(at) : at + 1;
        const bool isBlank = letter == '\t' || (letter == '\n' && !severalLines);
        const bool isSign = isLetter && !isBlank && letter != '\n' && g_unichar_iscntrl(letter);
        if (!isLetter || isSign || (accepts && !accepts(letter))) continue;
        isBlank ? fitting += ' ' : fitting.append(at, next);
    }
    // Drops whole characters from the end. With `longest` 10 and 8 units in the others, abc makes
    // 11, so c goes; one break left means that nothing remains.
    auto places = Lettering::Breaks(fitting);
    while (longest > 0 && places.size() > 1 && Units(others) + Units(fitting) > longest) {
        places.pop_back();
        fitting.resize(places.back());
    }
    return fitting;
}

// Puts letters in the place of others, with the caret behind them.
void InputField::Change(std::size_t from, std::size_t to, const std::string& letters) {
    const std::string before = text;
    text.replace(from, to - from, letters);
    MoveTo(from + letters.size());
    ShowText();
    // Last, when text, caret and label agree, so a listener may read or set the text.
    if (text != before) changed(text);
}
