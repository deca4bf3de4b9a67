/*
 * Types into an input 200 pixels wide and checks its text, its cursor, the calls to its listener
 * and its look on the screen. The text is held in UTF-8, where a character can take several bytes,
 * while the cursor and the limit count characters. Tests that compare looks tell from changed
 * pixels what the input doesn't report itself.
 */
#include "gui/widgets/TextInput.h"

#include "graphics/text/Font.h"
#include "gui/input/TextInputSwitch.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

using BGUI::TextInput;

namespace {

// Such boxes are in the editors. A player types only his name for the scoreboards, which need a server.
struct TextInputTest : testing::Test {
    TextInputTest()
    {
        input.setPixWidth(200);
        input.setListener(&owner);
        toolkit.root().addWindow(&input);
        toolkit.step();
        // The click makes the input active. Without it, typed text would not arrive.
        toolkit.click(10, 5);
    }

    void type(const std::string& text) { toolkit.input().text(text); }
    void press(host::Key key) { toolkit.key(key); }

    struct Owner : BGUI::Listener {
        void textChanged(TextInput*) override { ++changes; }
        void textEntered(TextInput*) override { ++entered; }
        int changes = 0;
        int entered = 0;
    };

    support::Toolkit toolkit;
    Owner owner;
    TextInput input;
};

}

TEST_F(TextInputTest, TypesAtTheCursor)
{
    type("shrk");
    press(host::Key::left);
    press(host::Key::left);
    type("a");
    EXPECT_EQ(input.getText(), "shark");
    // The four letters that came in one call count as four changes, and the inserted one makes
    // five.
    EXPECT_EQ(owner.changes, 5);

    press(host::Key::backspace);
    press(host::Key::enter);
    EXPECT_EQ(input.getText(), "shrk");
    EXPECT_EQ(input.getCursorPos(), 2);
    EXPECT_EQ(owner.changes, 6);
    // Enter is reported on its own and not as a change, so the sixth change is the backspace.
    EXPECT_EQ(owner.entered, 1);

    // At the start of the text there is nothing to delete or to step over, and the listener must
    // not hear of a change.
    input.setCursorPos(0);
    press(host::Key::backspace);
    press(host::Key::left);
    EXPECT_EQ(input.getCursorPos(), 0);
    EXPECT_EQ(owner.changes, 6);
}

namespace {

// Letters, a digit and signs, a control character and an accented letter.
constexpr const char* ofEachKind = "aZ5-._ @\\\x1f\xc3\xa9";

}

// The game's own boxes take whole numbers, decimal numbers, or letters and numbers.
TEST_F(TextInputTest, AFilterLetsOnlyItsCharactersIn)
{
    const struct {
        void (TextInput::*filter)(bool);
        const char* kept;
    } cases[] = {
        {nullptr, "aZ5-._ @"},
        {&TextInput::setIntsOnly, "5-"},
        {&TextInput::setFloatsOnly, "5-."},
        {&TextInput::setLettersOnly, "aZ"},
        {&TextInput::setLettersOrNumbersOnly, "aZ5 "},
        {&TextInput::setLettersOrNumbersOrUnderscoreOnly, "aZ5_ "},
        {&TextInput::setEmailAddressCharactersOnly, "aZ5-._@"},
        {&TextInput::setSorvatNameOnly, "aZ5_ "},
        {&TextInput::setSorvatPasswordOnly, "aZ5-._ @\\\xc3\xa9"},
    };
    for (const auto& entry : cases) {
        // Filters add up, so each is switched off at the end of its round, or the next one would
        // let too much in. The first entry has none and shows what an input takes by default:
        // neither the control character nor the accented letter.
        if (entry.filter)
            (input.*entry.filter)(true);
        input.setText("");
        type(ofEachKind);
        EXPECT_EQ(input.getText(), entry.kept);
        if (entry.filter)
            (input.*entry.filter)(false);
    }
}

TEST_F(TextInputTest, TwoFiltersLetTheCharactersOfBothIn)
{
    input.setIntsOnly(true);
    input.setLettersOnly(true);
    type(ofEachKind);
    // The digit and the minus come from the first filter, the letters from the second. The dot
    // stays out, as neither takes it.
    EXPECT_EQ(input.getText(), "aZ5-");
}

namespace {

// A box that takes characters of every script, which are several bytes each. No box of the game does so.
struct AnyScriptInputTest : TextInputTest {
    AnyScriptInputTest()
    {
        input.setSorvatPasswordOnly(true); // the one filter that lets them in
        input.setCharacterLimit(5);
    }
};

constexpr const char* eAcute = "\xc3\xa9";

}

TEST_F(AnyScriptInputTest, TheCursorAndBackspaceStepOverWholeCharacters)
{
    // Three characters each: French, Russian, Chinese, and two fish with a dash between them.
    for (const std::string word :
         {"\xc3\xa9t\xc3\xa9", "\xd1\x80\xd1\x8b\xd0\xb1", "\xe9\xae\xab\xe9\xad\x9a!",
          "\xf0\x9f\x90\xa0-\xf0\x9f\xa6\x88"}) {
        input.setText("");
        type(word);
        EXPECT_EQ(input.getText(), word);
        // The words take 5, 6, 7 and 9 bytes, but the cursor stands at 3 after each of them.
        EXPECT_EQ(input.getCursorPos(), 3);

        // From 3 the cursor goes to 2, and the backspace removes the second character, which
        // leaves it at 1. One step to the right puts it behind both remaining characters, for the
        // last two backspaces.
        press(host::Key::left);
        press(host::Key::backspace);
        EXPECT_EQ(input.getCursorPos(), 1);
        press(host::Key::right);
        press(host::Key::backspace);
        press(host::Key::backspace);
        EXPECT_EQ(input.getText(), "");
    }
}

TEST_F(AnyScriptInputTest, TheLimitCountsCharactersAndNotTheirBytes)
{
    std::string five;
    for (int i = 0; i < 5; ++i)
        five += eAcute;
    type(five + eAcute);
    EXPECT_EQ(input.getText(), five);
    // These are six bytes, more than the limit of 5, but just two characters, so nothing is cut
    // and the result is true.
    EXPECT_TRUE(input.setText("\xe9\xae\xab\xe9\xad\x9a")); // two of three bytes
    // Six characters are one too many: the first five are kept, and false tells of the loss.
    EXPECT_FALSE(input.setText(std::string("123") + eAcute + eAcute + eAcute));
    EXPECT_EQ(input.getText(), std::string("123") + eAcute + eAcute);
}

TEST_F(AnyScriptInputTest, ACharacterThatIsBrokenOffIsForgotten)
{
    type("\xe9\xae"); // two of its three bytes
    // The letter comes where the third byte was due, so the two waiting bytes are dropped. The
    // byte after it can't begin a character and is dropped too.
    type("a\xab");
    EXPECT_EQ(input.getText(), "a");
}

TEST_F(AnyScriptInputTest, TheCursorStaysAfterAsManyCharactersWhenTheTextIsReplaced)
{
    input.setText(std::string(eAcute) + eAcute);
    input.moveCursorToEnd();
    // The old cursor stood behind two characters, or four bytes. Had it been kept in bytes, it
    // would now be at the end of the new text.
    input.setText("abcd");
    EXPECT_EQ(input.getCursorPos(), 2);
}

TEST_F(TextInputTest, WithoutALimitTypingEndsWithTheBoxButATextIsKeptWhole)
{
    for (int i = 0; i < 100; ++i)
        type("m");
    const std::string full = input.getText();
    // Typing stops at the last letter that fits: the text is within the box, and one more would be
    // too wide.
    EXPECT_LE(input.getFont()->getStringWidth(full), input.getBoxWidth());
    EXPECT_GT(input.getFont()->getStringWidth(full + "m"), input.getBoxWidth());
    EXPECT_EQ(input.getCursorPos(), static_cast<int>(full.size()));

    const std::string name = full + " and more";
    // Here false means that the text is wider than the box. Unlike a text over the character
    // limit, it is stored uncut.
    EXPECT_FALSE(input.setText(name));
    EXPECT_EQ(input.getText(), name);
    input.moveCursorToEnd();
    press(host::Key::backspace);
    EXPECT_EQ(input.getText(), full + " and mor");
    EXPECT_LE(toolkit.changedArea([&] { input.setVisible(false); }).right, input.getRight())
        << "the text sticks out of its box";
}

TEST_F(TextInputTest, TheCursorBlinksCalmly)
{
    int changes = 0;
    auto before = toolkit.lookOf(input);
    for (int i = 0; i < 40; ++i) { // some three seconds
        // One round is 2 * 0.04 = 0.08 seconds, so 40 rounds make 3.2 seconds. The 15 changes
        // allowed below are then one in about 0.2 seconds.
        toolkit.step(2, 0.04);
        auto now = toolkit.lookOf(input);
        changes += now != before;
        before = std::move(now);
    }
    EXPECT_GE(changes, 2) << "it doesn't blink";
    EXPECT_LE(changes, 15) << "it flickers";
}

TEST_F(TextInputTest, APressPutsTheCursorBetweenTheNearestCharacters)
{
    input.setText("mmm");
    const int width = input.getFont()->getStringWidth("m");
    const auto cursorAfterPress = [&](int x) {
        toolkit.click(x, 5);
        return input.getCursorPos();
    };
    EXPECT_EQ(cursorAfterPress(1), 0);
    // The text starts some 3 pixels inside the box. A quarter into the first letter its left edge
    // is nearer, at three quarters its right edge.
    EXPECT_EQ(cursorAfterPress(3 + width / 4), 0);
    EXPECT_EQ(cursorAfterPress(3 + width * 3 / 4), 1);
    EXPECT_EQ(cursorAfterPress(150), 3);
}

TEST_F(TextInputTest, ALongTextScrollsToWhereItIsTyped)
{
    input.setScrolling(true);
    input.setText(std::string(99, 'm'));
    input.moveCursorToEnd();
    const auto before = toolkit.lookOf(input);
    type("i");
    // If the view had stayed at the start of the text, a letter at the end would change nothing
    // that can be seen.
    EXPECT_FALSE(toolkit.lookOf(input) == before) << "what is typed is out of sight";
    toolkit.click(100, 5);
    // Without scrolling, a press in the middle of the box would land among the first letters. A
    // high position shows that the press takes the scrolled part into account.
    EXPECT_GT(input.getCursorPos(), 70) << "a press puts the cursor out of sight";
}

TEST_F(TextInputTest, OnlyAnActiveEnabledOneTypesAndCallsTheKeyboard)
{
    EXPECT_TRUE(BGUI::TextInputSwitch::isOn());
    toolkit.click(500, 500);
    EXPECT_FALSE(input.isActive());
    EXPECT_FALSE(BGUI::TextInputSwitch::isOn());
    type("a");
    EXPECT_EQ(input.getText(), "");

    input.disable();
    // A click that would make an enabled input active must have no effect on this one.
    toolkit.click(10, 5);
    type("a");
    EXPECT_EQ(input.getText(), "");
    EXPECT_FALSE(BGUI::TextInputSwitch::isOn());

    // An input that is always active needs the keyboard only while it can be seen.
    input.enable();
    input.setAlwaysActive(true);
    toolkit.step();
    EXPECT_TRUE(BGUI::TextInputSwitch::isOn());
    input.setVisible(false);
    toolkit.step();
    EXPECT_FALSE(BGUI::TextInputSwitch::isOn());
}

TEST_F(TextInputTest, APasswordCannotBeRead)
{
    input.setPasswordBox(true);
    input.setText("shark");
    const auto shark = toolkit.lookOf(input);
    // Both words have five letters, so a box that shows just their number looks the same for them.
    input.setText("whale");
    EXPECT_TRUE(toolkit.lookOf(input) == shark);
}
