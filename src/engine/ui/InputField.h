#pragma once

#include <functional>
#include <string>

#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Widget.h"

// What the player writes himself: a name on one line, a message to the support on several. A tap opens it,
// and from then on the keyboard belongs to it, until Enter, the back key or a tap on something else ends
// that. The first tap on a single line chooses all of it, since most who tap on a suggested name want to
// write their own; the next one goes between the letters. With a ScrollView beside it, whose content is the
// label, a text may be longer than there is room.
class InputField : public Widget {
public:
    Ref<Label> label;               // Shows the text.
    Ref<SceneObject> shownIfEmpty;  // A hint of what belongs here.
    int longest = 0;                // In UTF-16 units, as the servers count; 0: any length.
    bool severalLines = false;
    FIELDS(InputField, text, label, shownIfEmpty, longest, severalLines)

    Signal<const std::string&> changed;
    Signal<> entered;  // Enter has ended the typing.
    // Asked for each letter that is typed; false leaves it out. Empty: all are taken.
    std::function<bool(char32_t)> accepts;

    const std::string& Text() const { return text; }
    // Puts a text there, and tells `changed` when that made a difference.
    void Set(const std::string& text);

    // Lets the player write, as a tap on it does. If asked, the first letter takes the place of all that
    // stands there.
    void Open(bool replacesAll = false);
    void Close();
    // The field that is open, or none.
    static InputField* Current();

    // ---- For the keyboard, steps files and tests; the field must be open ----

    enum class Key { Left, Right, Up, Down, Home, End, Backspace, Delete, Enter };
    virtual void Press(Key key);
    // Takes in letters at the caret, as many whole ones as fit.
    virtual void Write(const std::string& letters);
    // Shows letters at the caret that are still being chosen, as Japanese is written; empty: no longer.
    void Compose(const std::string& letters);

    void Created() override;
    void LateFrame() override;
    void Hidden() override { Close(); }
    void PointerTapped(const PointerEvent& event) override;

private:
    void ShowText();
    void Change(std::size_t from, std::size_t to, const std::string& letters);
    std::string Fitting(const std::string& letters, const std::string& others) const;
    void MoveTo(std::size_t place);
    void MoveTowards(Vec2 point);
    std::size_t Beside(int steps) const;
    void PlaceMarks();
    void GiveRoom();
    void FollowCaret(const Rect& caret);

    std::string text;
    std::string composed_;
    std::size_t caret_ = 0;     // In bytes.
    bool isAllChosen_ = false;  // The next letter takes the place of all.
    bool isTapped_ = false;     // By a tap; the next one goes between the letters.
    double restsSince_ = 0;     // The caret is seen at once where it has gone, and blinks from then on.
    bool hasMoved_ = false;     // The caret may be out of sight.
    Ref<SceneObject> caretMark_, chosenMark_;
};
