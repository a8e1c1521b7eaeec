/*
 * Types, pastes, composes and taps into one text field and reads back what the field holds and
 * what its label shows. The fixture gives the field a label and counts its change notices; Written
 * starts from an empty, opened field and leaves the caret at the end. Keys are pressed on the
 * field itself, while taps and the back key go through Program::Frame, which has to run before
 * their effect is looked at.
 */
#include "engine/ui/InputField.h"

#include "engine/system/Program.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "support/Interface.h"

namespace {

class InputFieldTest : public InterfaceTest {
protected:
    InputFieldTest() {
        // Box brings an Image along, which is taken off again for the Label. The label is set
        // before Created is called by hand.
        SceneObject& words = Box("Words", field.Owner(), {100, 100, 300, 50});
        words.Remove(*words.Get<Image>());
        field.label = &words.Add<Label>();
        field.Created();
        field.changed.Add([this](const std::string&) { ++changes; });
    }
    // What can be read once these letters were written into an empty field, one after the other.
    std::string Written(const std::vector<std::string>& letters) {
        field.Set("");
        field.Open();
        for (const std::string& letter : letters) field.Write(letter);
        return field.Text();
    }
    void Tap(Vec2 at) {
        Touch::Press(0, at);
        Program::Frame(0.02);
        Touch::Release(0);
        Program::Frame(0.02);
    }

    InputField& field = Box("Field", root, {100, 100, 300, 50}).Add<InputField>();
    int changes = 0;
};

TEST_F(InputFieldTest, TakesWholeCharactersUntilItIsFull) {
    struct Case {
        std::vector<std::string> letters;
        std::string text;
    };
    // The family is three signs of two units each with two joiners between them, eight units
    // together; the accent is a letter and a mark, two units.
    const std::string family = "👨‍👩‍👧", accent = "e\u0301";
    // The broken byte 0xFF stands in a literal of its own, since a following b would be read as
    // part of the hexadecimal number.
    const Case cases[] = {
        {{"Zoë", "🍓"}, "Zoë🍓"},
        {{"1234567890", "x"}, "1234567890"},
        {{"123456789", "🍓", "0"}, "1234567890"},  // Two units don't fit, one does.
        {{"12345678901234"}, "1234567890"},       // Pasted.
        {{"123", family, family}, "123"},         // Eight units: a part of it would be somebody else.
        {{"12", family}, "12" + family},
        {{"12345678", accent, "9"}, "12345678" + accent},
        {{"a\nb\tc\x07"}, "a b c"},
        {{"a\xFF"
          "b"},
         "ab"},
        {{"<color=#FF0000>"}, "<color=#FF"}};
    // With 10 units, "123" and the family would make 11, so the family is refused whole, while
    // "12" and the family just fit.
    field.longest = 10;
    for (const auto& [letters, text] : cases) EXPECT_EQ(Written(letters), text);
}

TEST_F(InputFieldTest, KeysMoveByCharactersAndTakeThemAway) {
    using enum InputField::Key;
    Written({"Zo", "e\u0301", "👨‍👩‍👧"});
    field.Press(Left);
    field.Press(Backspace);
    EXPECT_EQ(field.Text(), "Zo👨‍👩‍👧");
    field.Press(Delete);
    field.Press(Delete);
    EXPECT_EQ(field.Text(), "Zo");
    field.Press(Home);
    field.Write("<b>");
    EXPECT_EQ(field.Text(), "<b>Zo");
    EXPECT_EQ(field.label->Characters().size(), 5u);  // Tags are letters here.
}

TEST_F(InputFieldTest, TheFirstLetterReplacesWhatWasThere) {
    field.Set("Designer");
    field.Open(true);
    field.Write("A");
    field.Write("b");
    EXPECT_EQ(field.Text(), "Ab");
    field.Open(true);
    // A caret key gives up the choice of the whole text, so the next letter is added instead.
    field.Press(InputField::Key::Right);
    field.Write("!");
    EXPECT_EQ(field.Text(), "Ab!");
}

TEST_F(InputFieldTest, LettersThatAreStillChosenDoNotCount) {
    Written({"ab"});
    field.Press(InputField::Key::Left);
    changes = 0;
    field.Compose("に");
    // The label shows the unfinished letter at the caret, but the text stays as it was until Write
    // puts the finished one in its place.
    EXPECT_EQ(field.label->text, "aにb");
    field.Press(InputField::Key::Backspace);  // Meant for them, not for the text.
    EXPECT_EQ(field.Text(), "ab");
    EXPECT_EQ(changes, 0);
    field.Write("二");
    EXPECT_EQ(field.label->text, "a二b");
    field.Compose("に");
    field.Close();
    EXPECT_EQ(field.label->text, "a二b");
}

TEST_F(InputFieldTest, EndsBeforeKeysMeanAnythingElse) {
    int presses = 0;
    const Callback<> listener = Bound(&field, [&] { ++presses; });
    Program::BackPressed().Add(listener);
    field.Open();
    Program::PressBack();
    Program::Frame(0.02);
    EXPECT_FALSE(InputField::Current());
    // The first press was used up by closing the field.
    EXPECT_EQ(presses, 0);
    Program::PressBack();
    Program::Frame(0.02);
    EXPECT_EQ(presses, 1);

    bool isEntered = false;
    field.entered.Add([&] { isEntered = true; });
    field.Open();
    field.Press(InputField::Key::Enter);
    EXPECT_FALSE(InputField::Current());
    EXPECT_TRUE(isEntered);
    field.severalLines = true;
    EXPECT_EQ(Written({"a\n", "b"}), "a\nb");
    field.Press(InputField::Key::Enter);
    EXPECT_EQ(field.Text(), "a\nb\n");
}

TEST_F(InputFieldTest, ALongTextScrollsAlongWithTheCaret) {
    auto& view = field.Owner().Add<ScrollView>();
    view.content = &field.label->Owner();
    field.severalLines = true;
    Written(std::vector<std::string>(20, "line\n"));
    const auto seesCaret = [&] {
        Program::Frame(0.02);
        const SceneObject& caret = *field.label->Owner().Find("Caret");
        // The caret is a child of the label, so both offsets are added to get its height within
        // the view.
        const float at = view.content->LocalPosition().y + caret.LocalPosition().y;
        return at > view.View().y && at < view.View().Top();
    };
    EXPECT_GT(view.Content().height, 400);
    EXPECT_TRUE(seesCaret());
    EXPECT_NEAR(view.Normalized().y, 0, 0.01f);
    // Home goes to the start of the whole text, not of its last line, so the view scrolls up to 1.
    field.Press(InputField::Key::Home);
    EXPECT_TRUE(seesCaret());
    EXPECT_NEAR(view.Normalized().y, 1, 0.01f);
}

TEST_F(InputFieldTest, ATapOpensItAndOneOnAButtonEndsIt) {
    field.label->align = TextAlign::Left;
    field.Set("Hello");
    Tap({150, 125});
    ASSERT_EQ(InputField::Current(), &field);
    Tap({102, 125});
    field.Write("O");
    EXPECT_EQ(field.Text(), "OHello");
    Box("Panel", root, {600, 300, 200, 200}).SetSiblingIndex(0);
    for (const Vec2 beside : {Vec2{610, 310}, {900, 400}}) {
        Tap(beside);
        EXPECT_EQ(InputField::Current(), &field) << "he means to write on";
    }
    Box("Send", root, {650, 350, 100, 100}).Add<Button>();
    Tap({700, 400});
    EXPECT_FALSE(InputField::Current());
}

TEST_F(InputFieldTest, WhoTapsOnASuggestedNameWritesHisOwnInItsPlace) {
    for (const bool isOpen : {true, false}) {
        field.Set("Designer");
        if (isOpen) field.Open(true);
        // A first tap leaves the whole name to be replaced, whether it opens the field or finds it
        // open. A second one sets the caret, as the "OHello" above shows.
        Tap({150, 125});
        field.Write("Tom");
        EXPECT_EQ(field.Text(), "Tom");
        field.Close();
    }
}

}  // namespace
