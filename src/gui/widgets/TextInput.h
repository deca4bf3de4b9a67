#pragma once

#include "gui/Listener.h"
#include "gui/Window.h"

#include <string>
#include <string_view>

namespace BGUI {

// A line of text that the player types while the window is active. Texts are UTF-8, and all counts
// and cursor steps are whole characters. The listener gets textChanged after typing and textEntered
// after the Enter key; setText does not call it.
class TextInput : public Window {
public:
    void enable() { enabled = true; }
    void disable() { enabled = false; }
    void setListener(Listener* newListener) { listener = newListener; }

    // Filters for what can be typed; they can be combined. The default is printable ASCII except
    // the backslash.
    void setIntsOnly(bool on) { setFilter(ints, on); }     // digits and the minus sign
    void setFloatsOnly(bool on) { setFilter(floats, on); } // and the point
    void setLettersOnly(bool on) { setFilter(letters, on); }
    void setLettersOrNumbersOnly(bool on) { setFilter(lettersOrNumbers, on); } // and the space
    void setLettersOrNumbersOrUnderscoreOnly(bool on)
    {
        setFilter(lettersOrNumbersOrUnderscore, on);
    }
    void setEmailAddressCharactersOnly(bool on) { setFilter(emailAddress, on); }
    void setSorvatNameOnly(bool on) { setFilter(sorvatName, on); }
    void setSorvatPasswordOnly(bool on) { setFilter(sorvatPassword, on); }
    static bool isValidEmailAddressChar(char character);
    static bool isValidSorvatNameChar(char character);
    static bool isValidSorvatPasswordChar(char character);

    void setPasswordBox(bool on) { passwordBox = on; } // shows asterisks

    // How many characters the text may have. Without a limit, typing stops at the end of the box.
    void setCharacterLimit(int characters) { characterLimit = characters; } // negative: none

    // Typing goes on beyond the end of the box, and the text moves to keep the cursor in view.
    void setScrolling(bool on) { scrolling = on; }

    // Cuts a text that exceeds the character limit. A text that is only too wide is kept, and shown
    // in part. Returns false if it does not fit.
    bool setText(const std::string& newText);
    bool setText(int number);
    const std::string& getText() const { return text; }
    int getTextInt() const; // the number that the text begins with, or 0
    double getTextDouble() const;
    float getTextFloat() const;

    int getCursorPos() const; // characters before it
    void setCursorPos(int characters);
    void clampCursorPos() { setCursorPos(getCursorPos()); }
    void moveCursorToEnd() { cursor = text.size(); }

    int getBoxWidth() const; // the space for the text, in pixels
    bool textFitsBox(const std::string& candidate) const;

    void setUseVirtCoordDim(bool width, bool height) override; // its height is always in pixels
    void updateSelf() override;
    void draw() override;
    void messageMouseMove(int x, int y, int button, bool moved) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMousePressed(int x, int y, int button) override;
    void messageActivate() override;
    void messageDeactivate() override;
    void messageCallback(DEvent& event) override;

private:
    enum Filter : unsigned {
        ints = 1,
        floats = 2,
        letters = 4,
        lettersOrNumbers = 8,
        lettersOrNumbersOrUnderscore = 16,
        emailAddress = 32,
        sorvatName = 64,
        sorvatPassword = 128,
    };

    void setFilter(Filter filter, bool on);
    bool takesText() const { return enabled && isActive(); }
    bool accepts(char first) const;
    bool typeByte(char byte); // these two say whether they changed the text
    bool eraseBeforeCursor();
    void pressKey(int key);
    std::size_t getCursorAt(int x) const; // bytes before it
    std::size_t getFirstShown() const;    // bytes that have scrolled out on the left
    const std::string& getShown(std::string_view part) const;
    int getWidth(std::string_view part) const;

    std::string text;
    std::size_t cursor = 0;    // bytes before it; always between two characters
    std::string typed;         // the bytes of a character that isn't complete yet
    mutable std::string shown; // getShown's buffer, so that drawing does not allocate
    bool cursorVisible = false;
    double blinkTimer = 0; // seconds
    bool enabled = true;
    unsigned filters = 0;
    bool passwordBox = false;
    int characterLimit = -1;
    bool scrolling = false;
    Watch<Listener> listener;
};

}
