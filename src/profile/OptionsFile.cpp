/*
 * Loads and saves the settings as XML through a single description of the file.
 * Options::describe() names each value once and runs with either a Reader, which fills the
 * members, or a Writer, which builds a new element tree from them, so both directions agree on
 * names and places. The two classes therefore need matching overloads for every call made there.
 * Values go to the root until the first element() call, and from then on to the child begun last.
 */
#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "core/math/Numbers.h"
#include "profile/Difficulty.h"
#include "profile/Options.h"

#include <limits>
#include <string>

namespace {

// Leaves a counter room to grow after loading: an int ends at 2,147,483,647, so a damaged file
// can't bring it to the brink of overflow.
constexpr int mostCounted = 1'000'000'000;

std::string path()
{
    return BGUI::Pathnames::instance().getPreferences() + "options.xml";
}

// A setting that the file names by a word.
struct Words {
    int (*fromText)(const std::string&);
    std::string (*toText)(int);
};
constexpr Words difficulties = {difficultyToInt, difficultyToString};
constexpr Words controlMethods = {Options::controlMethodStringToInt,
                                  Options::controlMethodIntToString};

// Reads the settings. A missing one keeps its value, and numbers are clamped to their range.
class Reader {
public:
    explicit Reader(BGUI::XmlElement& root) : root(root) {}

    void element(const char* name)
    {
        // The search starts again from the first child, so the elements may stand in the file in
        // another order than in describe().
        root.resetIterateChildren();
        child = root.iterateChildren(name);
        // Set even when the child wasn't found. Its values are then looked up in an invalid
        // element and stay as they are, instead of being taken from root attributes of the same
        // name.
        isInChild = true;
    }
    void value(const char* name, bool& value) { current().queryBoolAttribute(name, value); }
    void value(const char* name, std::string& value)
    {
        current().queryStringAttribute(name, value);
    }
    void value(const char* name, double& value, double least = -1e9, double most = 1e9)
    {
        current().queryDoubleAttribute(name, value);
        // The clamp also applies to a value that the file lacks, so the member is within its range
        // afterwards either way.
        BGUI::clampDouble(value, least, most);
    }
    void value(const char* name, int& value, int most = std::numeric_limits<int>::max())
    {
        current().queryIntAttribute(name, value);
        // The lower limit is 0 for every integer read this way: a saved -5 becomes 0.
        BGUI::clampInt(value, 0, most);
    }
    void value(const char* name, int& value, const Words& words)
    {
        std::string text;
        // Zero means that the attribute was found. Otherwise the text is empty and must not be
        // converted, or the fallback for unknown words would replace the kept value.
        if (current().queryStringAttribute(name, text) == 0)
            value = words.fromText(text);
    }

    // Removes the attribute, so that it doesn't count as a value that was lost.
    template <class Value>
    void writtenOnly(const char* name, const Value&)
    {
        current().removeAttribute(name);
    }

private:
    BGUI::XmlElement& current() { return isInChild ? child : root; }

    BGUI::XmlElement& root;
    BGUI::XmlElement child; // invalid when the file lacks it
    bool isInChild = false;
};

class Writer {
public:
    void element(const char* name)
    {
        // The previous child goes into the root only now, when its attributes are complete. At the
        // first call child is still the empty element.
        root.insertEndChild(child);
        child = BGUI::XmlElement(name);
    }
    void value(const char* name, bool value) { current().setBoolAttribute(name, value); }
    void value(const char* name, const std::string& value) { current().setAttribute(name, value); }
    // The limits matter to Reader alone. They are accepted here so that describe() can make the
    // same call on both classes.
    void value(const char* name, double value, double = 0, double = 0)
    {
        current().setDoubleAttribute(name, value);
    }
    void value(const char* name, int value, int = 0) { current().setAttribute(name, value); }
    void value(const char* name, int value, const Words& words)
    {
        current().setAttribute(name, words.toText(value));
    }
    void writtenOnly(const char* name, const std::string& text)
    {
        current().setAttribute(name, text);
    }
    void writtenOnly(const char* name, int number) { value(name, number); }
    void writtenOnly(const char* name, bool flag) { value(name, flag); }

    BGUI::XmlElement finish()
    {
        // No further element() call follows to insert the last child, so it is done here. The root
        // is moved out, which makes this the writer's final call.
        root.insertEndChild(child);
        return std::move(root);
    }

private:
    BGUI::XmlElement& current() { return child ? child : root; }

    BGUI::XmlElement root = BGUI::XmlElement("options");
    BGUI::XmlElement child;
};

}

// All that the file holds, in its order.
template <class File>
void Options::describe(File& file)
{
    // Adding a setting takes one line here, below the element() call it belongs to. Moving a line
    // past such a call changes where the value is stored, and files already saved would no longer
    // supply it.
    file.writtenOnly("lih", getInstallHash());
    file.value("tigt", totalInGameTime, 0, mostCounted);
    file.value("v1", randomValues[0]);
    file.value("v2", randomValues[1]);
    file.value("v3", randomValues[2]);
    file.value("v4", randomValues[3]);
    file.value("v5", randomValues[4]);
    file.value("numlevelsplayed", numLevelsPlayed, mostCounted);
    file.value("shownunlockedbonus", shownUnlockedBonus);
    file.value("probablytablet", probablyTablet);
    file.value("blood", bloodOn);
    file.value("bloodamount", bloodAmount);
    file.value("allowattracttoedible", allowAttractToEdible);
    file.value("highdetail", highDetail);
    file.value("customcursor", customCursor);
    file.value("difficulty", difficulty, difficulties);
    file.value("playedcredits", playedCredits);
    file.value("trackpadsensitivity", trackpadSensitivity);
    file.value("developercode", developerCode);

    file.element("display"); // its size is computed anew at each start
    // Marked as written only, so that loading can't replace the size which setDisplaySize() has
    // just computed.
    file.writtenOnly("width", saveWidth);
    file.writtenOnly("height", saveHeight);
    file.writtenOnly("depth", saveDepth);
    file.writtenOnly("windowed", saveWindowed);
    file.value("splitscreen", saveSplitScreen);
    file.value("splitscreenhorizontal", saveSplitScreenHorizontal);
    file.value("numruns", numRuns, mostCounted);
    file.value("numthreefing", numThreeFingerTapPauses, mostCounted);

    file.element("control");
    file.value("sensitivity", mouseSensitivity);
    file.value("joystickonnew2", joystickOn);

    file.element("sound");
    file.value("musicvolume", musicVolume, 0, 1);
    file.value("effectvolume", soundEffectVolume, 0, 1);

    file.element("controlmethod");
    file.value("type", controlMethod, controlMethods);
    file.element("defaultcontrolmethod");
    file.value("type", defaultControlMethod, controlMethods);

    file.element("tilt");
    file.value("calangle", tiltCalibrationAngle);
    file.value("sens", tiltSensitivity, 0, 1);

    file.element("controljoystick");
    file.value("floating", joystickFloating);
    file.value("joysticksize", joystickSize, 0, 1);
}

bool Options::readXML()
{
    BGUI::XmlDocument document;
    document.loadFile(path());
    if (BGUI::XmlElement root = document.getRoot()) {
        // Only done when there is a root. Without a readable file the difficulty keeps its initial
        // value of 1.
        difficulty = 0; // a file without one means the easiest
        Reader reader(root);
        describe(reader);
        // Reader sets highDetail directly and so bypasses setHighDetail(), which means the effects
        // have to be brought into line here.
        setEffectsBasedOnHighDetail();
    }

    // What was taken over is written out again and handed to the document for comparison with the
    // loaded file. This has to happen before the constructor's writeXML() replaces that file.
    Writer writer;
    describe(writer);
    document.keepFileUnlessTakenOver(writer.finish());
    return document.isLoadOkay();
}

bool Options::writeXML()
{
    Writer writer;
    // The tree is built from nothing, so attributes that describe() doesn't name are absent from
    // the new file.
    describe(writer);
    BGUI::XmlDocument document;
    document.setRoot(writer.finish());
    return document.saveFile(path());
}
