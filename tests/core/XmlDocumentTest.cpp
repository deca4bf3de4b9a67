/*
 * Checks how XML documents are saved, loaded, walked through and put together, and which texts the
 * loader refuses. Each test has its own folders and one document, which it fills from a string, a
 * file or an element. Inserting an element hands it to the tree and leaves the old handle invalid,
 * so the order of calls matters. A failed load keeps what could be read before the damage, and a
 * failed save keeps the old file.
 */
#include "core/files/XmlDocument.h"

#include "support/FullDisk.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"

#include <gtest/gtest.h>

#include <string>

using BGUI::XmlDocument;
using BGUI::XmlElement;

namespace {

class XmlDocumentTest : public testing::Test {
protected:
    // The only attribute "a" of an element after a save and a load.
    template <class Setter>
    std::string saved(Setter setAttribute)
    {
        // The document takes this element over, and loading then replaces it, so the value read
        // below comes from the file.
        XmlElement root("root");
        setAttribute(root);
        document.setRoot(root);
        EXPECT_TRUE(document.saveFile(path));
        EXPECT_TRUE(document.loadFile(path));

        // This stays if the attribute is lost, which tells that case from an empty value.
        std::string text = "missing";
        document.getRoot("root").queryStringAttribute("a", text);
        return text;
    }

    support::GameFolders folders;
    // Built from `folders`, so it has to be declared after it.
    const std::string path = folders.prefs.path() + "test.xml";
    XmlDocument document;
};

}

TEST_F(XmlDocumentTest, AttributesKeepTheirForm)
{
    EXPECT_EQ(saved([](XmlElement& e) { e.setAttribute("a", -12); }), "-12");
    EXPECT_EQ(saved([](XmlElement& e) { e.setDoubleAttribute("a", 0.5); }), "0.500000");
    // Large numbers keep six decimals too, and don't change to a form with an exponent.
    EXPECT_EQ(saved([](XmlElement& e) { e.setDoubleAttribute("a", 12345678.9); }),
              "12345678.900000");
    EXPECT_EQ(saved([](XmlElement& e) { e.setFloatAttribute("a", 0.25f); }), "0.250000");
    EXPECT_EQ(saved([](XmlElement& e) { e.setBoolAttribute("a", true); }), "true");
    // Texts that look like references must come back letter by letter: "&#x41;" may not turn into
    // "A". A line break has to be written as a reference, since an XML parser turns a bare one in
    // an attribute into a space.
    for (const std::string text : {"", "a < b & \"c\" > 'd'", "sea \xe2\x80\xa6", "two\nlines",
                                   "&#x", "&#x41;", "&amp;", "  wide  "})
        EXPECT_EQ(saved([&](XmlElement& e) { e.setAttribute("a", text); }), text);
}

TEST_F(XmlDocumentTest, ValuesThatCannotBeReadLeaveTheDefault)
{
    struct Case {
        const char* text;
        int intResult, intValue; // a result is 0 for a value that could be read
        int doubleResult;
        double doubleValue;
        bool boolValue; // starts as true
    };
    // A number is read as far as it goes: "12abc" gives 12, and " -3.5" gives -3 as an int. One
    // that is too large for an int ends at the largest int, still with the result 0. For the bool,
    // only "false" changes the value here.
    constexpr Case cases[] = {
        {"12abc", 0, 12, 0, 12, true},   {"abc", 1, 7, 1, 7, true},
        {" -3.5", 0, -3, 0, -3.5, true}, {"99999999999", 0, 2147483647, 0, 99999999999, true},
        {"nan", 1, 7, 1, 7, true},       {"", 1, 7, 1, 7, true},
        {"True", 1, 7, 1, 7, true},      {"false", 1, 7, 1, 7, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.text);
        XmlElement element("e");
        element.setAttribute("a", std::string(c.text));
        int i = 7;
        double d = 7;
        bool b = true;
        EXPECT_EQ(element.queryIntAttribute("a", i), c.intResult);
        EXPECT_EQ(i, c.intValue);
        EXPECT_EQ(element.queryDoubleAttribute("a", d), c.doubleResult);
        EXPECT_EQ(d, c.doubleValue);
        // The result tells whether the attribute exists, not whether its text is a bool: even
        // "abc" gives 0.
        EXPECT_EQ(element.queryBoolAttribute("a", b), 0);
        EXPECT_EQ(b, c.boolValue);
        EXPECT_EQ(element.queryBoolAttribute("none", b), 1);
        std::string text;
        EXPECT_EQ(element.queryStringAttribute("none", text), 1);
    }
}

TEST_F(XmlDocumentTest, WalksOverTheElementsOnly)
{
    ASSERT_TRUE(document.loadString("<r><!-- no --><a n='1'/>words<b/><a n='2'/></r>"));
    XmlElement root = document.getRoot();

    std::string names;
    // A walk ends with an invalid handle and then starts again from the front, so the second round
    // finds the same three elements. The comment and the words between them are skipped.
    for (int round = 0; round < 2; ++round) {
        while (XmlElement child = root.iterateChildren())
            names += child.getName();
    }
    EXPECT_EQ(names, "abaaba");

    int sum = 0;
    while (XmlElement child = root.iterateChildren("a")) {
        int n = 0;
        child.queryIntAttribute("n", n);
        sum += n;
    }
    EXPECT_EQ(sum, 3);
    EXPECT_FALSE(document.getRoot("other"));
}

TEST_F(XmlDocumentTest, InsertingHandsTheElementOver)
{
    XmlElement root("r");
    {
        XmlElement child("c");
        child.setContent("text");
        root.insertEndChild(child);
        EXPECT_FALSE(child);
        child.setAttribute("a", 1); // an invalid handle does nothing
        child.insertEndChild(root);
        EXPECT_EQ(child.getContent(), "");
    }
    document.setRoot(root);
    EXPECT_FALSE(root);
    EXPECT_EQ(document.getRoot().iterateChildren("c").getContent(), "text");

    // An element of a tree is copied, so that it never has two owners.
    XmlDocument other;
    other.setRoot(document.getRoot().iterateChildren());
    EXPECT_EQ(other.getRoot("c").getContent(), "text");
    EXPECT_EQ(document.getRoot().iterateChildren("c").getContent(), "text");
    // The new root belongs to the very tree that it replaces, so it has to be copied before that
    // tree goes.
    document.setRoot(document.getRoot());
    EXPECT_EQ(document.getRoot().getName(), "r");
}

TEST_F(XmlDocumentTest, ADamagedFileIsReadAsFarAsItGoesAndKept)
{
    const support::LogCapture log;
    const std::string damaged = "<r a='5'><c/><c/><c";
    // The text breaks off within the third child, long after the root's attribute was read.
    ASSERT_TRUE(folders.writePrefs("test.xml", damaged));

    EXPECT_FALSE(document.loadFile(path));
    EXPECT_FALSE(document.isLoadOkay());
    int a = 0;
    document.getRoot("r").queryIntAttribute("a", a);
    EXPECT_EQ(a, 5);

    // Saving to the path that failed to load first puts the damaged text aside, under the same
    // name with ".bad".
    ASSERT_TRUE(document.saveFile(path));
    EXPECT_EQ(folders.readPrefs("test.xml.bad"), damaged);

    // A missing file also empties the document, so that nothing of the earlier one is taken for
    // its content.
    EXPECT_FALSE(document.loadFile(folders.prefs.path() + "none.xml"));
    EXPECT_FALSE(document.getRoot());
}

TEST_F(XmlDocumentTest, AFullDiskLeavesTheOldFile)
{
    const support::LogCapture log;
    ASSERT_TRUE(folders.writePrefs("test.xml", "<old/>"));
    document.setRoot(XmlElement("new"));
    {
        // The scope ends before the file is read back, so the disk is full for the save alone.
        const support::FullDisk disk(3);
        EXPECT_FALSE(document.saveFile(path));
    }
    EXPECT_EQ(folders.readPrefs("test.xml"), "<old/>");
}

TEST_F(XmlDocumentTest, TextsFromOutsideCannotHarm)
{
    const auto repeat = [](const std::string& text, int times) {
        std::string all;
        for (int i = 0; i < times; ++i)
            all += text;
        return all;
    };
    const auto attributes = [](int count) {
        // The value is an equals sign itself, so 100 attributes contain 200 of them. A limit that
        // counted these signs would refuse too early.
        std::string all;
        for (int i = 0; i < count; ++i)
            all += " a" + std::to_string(i) + "='='";
        return all;
    };
    struct Case {
        const char* what;
        std::string text;
        bool loads;
    };
    // 190 levels stay below the limit of 200. If the ends between them counted, each round would
    // return to level 0, while a parser that ignores them would reach 368 * 190 = 69920 levels.
    const std::string deep = repeat("<a>", 190);
    const std::string back = repeat("</a>", 190);
    const int rounds = 70'000 / 190;
    // The limits lie at 200 levels and 100 attributes, and the cases stand on both sides of each.
    // The text of more than 512 KB exceeds that by the 7 bytes of its tags. Elements side by side
    // don't add to the depth, and "/>" within a value ends nothing.
    const Case cases[] = {
        {"200 levels", repeat("<a>", 200) + repeat("</a>", 200), true},
        {"201 levels", repeat("<a>", 201) + repeat("</a>", 201), false},
        {"many side by side", "<r>" + repeat("<a><b c='/>'/></a>", 1000) + "</r>", true},
        {"a million levels", repeat("<a>", 1'000'000), false},
        {"more than 512 KB", "<r>" + std::string(512 * 1024, ' ') + "</r>", false},
        {"100 attributes", "<r" + attributes(100) + "/>", true},
        {"101 attributes", "<r" + attributes(101) + "/>", false},
        {"nothing", "", false},
        {"no XML", "OK", false},
        {"with a declaration", "\xef\xbb\xbf<?xml version=\"1.0\"?>\n<!DOCTYPE r><r/>", true},

        // The parser takes no notice of these ends of elements. If they counted, it could be led far
        // deeper than 200 levels, until the stack overflows.
        {"in a comment", repeat(deep + "<!--" + back + "-->", rounds), false},
        {"in a value", repeat(deep + "<b c=\"" + back + "\"/>", rounds), false},
        {"in a declaration, which is left out",
         repeat(deep + "<?xml version=\">" + back + "\"?>", rounds), true},
        {"in a reference", repeat(deep + "&#x" + back + "x41;", rounds), false},
        {"behind half a letter", repeat(deep + "<b c='\xe2'/>" + back, rounds) + "\xe2", true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(document.loadString(c.text), c.loads);
    }
}

TEST_F(XmlDocumentTest, ReferencesBecomeUtf8)
{
    // 8230 and hexadecimal 2026 are the same character, of three bytes in UTF-8. The others take
    // one, two and four bytes.
    ASSERT_TRUE(document.loadString("<r>&#8230;&#x2026; &#65;&lt;&#x1f420;&#233;</r>"));
    EXPECT_EQ(document.getRoot().getContent(),
              "\xe2\x80\xa6\xe2\x80\xa6 A<\xf0\x9f\x90\xa0\xc3\xa9");
}
