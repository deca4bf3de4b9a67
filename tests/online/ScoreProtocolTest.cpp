/*
 * Checks the texts that go to the score server and the reading of its replies, without any
 * connection. Requests must escape what a player or a level can contain. Each reader returns two
 * things: whether the reply has the marker of its kind, and a value if the reply could be read
 * completely. A reply with a marker but no value is thus damaged, and one without a marker comes
 * from somewhere else.
 */
#include "online/scores/ScoreReplies.h"
#include "online/scores/ScoreRequests.h"

#include <gtest/gtest.h>

#include <climits>

using namespace ScoreReplies;

namespace {

// Returns documents with this root that end too early or close the wrong tag.
std::vector<std::string> malformedDocuments(const std::string& root)
{
    // For the root "r" the endings are: nothing after <r>, a closed child but no </r>, an
    // attribute without its closing quote, </b> where </a> is due, and </r without its last
    // bracket.
    const std::string start = "<" + root + ">";
    return {start, start + "<a/>", start + "<a name=\"x", start + "<a></b></" + root + ">",
            start + "<a/></" + root};
}

}

TEST(ScoreRequestsTest, EscapesTextsInFieldsAndAttributes)
{
    EXPECT_EQ(ScoreRequests::createProfile("<a> & \"b\"").body,
              "<request><profilename>&lt;a&gt; &amp; &quot;b&quot;</profilename></request>");

    // The single row has a level name full of signs that could end the attribute or the tag. The
    // empty list of updates still gives an <update> element.
    const ScoreUpload upload = {.update = ScoreUpload::Rows(),
                                .insert = {{{{"a\"/><", "one", "easy"}, 1, 5}}}};
    EXPECT_EQ(ScoreRequests::setProfileScores(-1, upload).body,
              R"(<updatescores><profile profileid="-1"><update></update><insert><levelscore )"
              R"(levelname="a&quot;/&gt;&lt;" leveltype="one" difficulty="easy" gameversion="1" )"
              R"(score="5" /></insert></profile></updatescores>)");
}

TEST(ScoreRepliesTest, ReadsAProfileID)
{
    // The number must follow the marker directly and end the reply: a space, a sign, a letter or a
    // line break refuses it. 2147483647 is the largest int, and one more is refused instead of
    // being cut to fit.
    const std::pair<const char*, std::optional<int>> cases[] = {
        {"profileid:42", 42},  {"profileid:2147483647", INT_MAX},
        {"profileid:", {}},    {"profileid:2147483648", {}},
        {"profileid: 42", {}}, {"profileid:4x2", {}},
        {"profileid:-4", {}},  {"profileid:42\n", {}},
        {"xprofileid:42", {}}, {"", {}},
    };
    for (const auto& [reply, id] : cases)
        EXPECT_EQ(readProfileID(reply), id) << reply;
}

// A player without a place has the rank 0. A reply without the marker comes from some other page.
TEST(ScoreRepliesTest, ReadsARank)
{
    // Unlike a profile ID, a rank that is too large becomes INT_MAX. "xrank:12" has the marker in
    // it but doesn't start with it, so there is no value. "rank:1 norank" contradicts itself and
    // has none either.
    const struct {
        const char* reply;
        bool hasMarker;
        std::optional<int> rank;
    } cases[] = {
        {"rank:7", true, 7},         {"rank:", true, 0},
        {"sorry, norank", true, 0},  {"rank:99999999999", true, INT_MAX},
        {"rank:12x", true, {}},      {"xrank:12", true, {}},
        {"rank:1 norank", true, {}}, {"rank 12", false, {}},
    };
    for (const auto& [reply, hasMarker, rank] : cases) {
        EXPECT_EQ(readRank(reply).hasMarker, hasMarker) << reply;
        EXPECT_EQ(readRank(reply).value, rank) << reply;
    }
}

TEST(ScoreRepliesTest, RefusesDocumentsThatAreNotWellFormed)
{
    for (const std::string& document : malformedDocuments("highscorelimits")) {
        // The marker is found even in a broken document. This keeps a damaged reply apart from a
        // foreign page.
        EXPECT_TRUE(readLimits(document).hasMarker) << document;
        EXPECT_FALSE(readLimits(document).value) << document;
    }
    for (const std::string& document : malformedDocuments("highscores")) {
        EXPECT_FALSE(readProfileScores(document).value) << document;
        EXPECT_FALSE(readLevelScores(document).value) << document;
    }
    // A root that stands inside a comment is no root.
    EXPECT_FALSE(readLevelScores("<!-- <highscores> -->").value);
}

TEST(ScoreRepliesTest, TellsScoresFromSomeOtherPage)
{
    EXPECT_TRUE(readLevelScores("<highscores></highscores>").hasMarker);
    EXPECT_FALSE(readLevelScores("<html></html>").hasMarker);
}

// The server sends these limits to correct best times that are too good to be true.
TEST(ScoreRepliesTest, ReadsLimitsWithTheirDefaults)
{
    // The two kinds of entries are mixed on purpose, and an unknown element stands between them.
    // The last limit has no attributes, so its version must come out as 0.
    const auto reply = readLimits(R"(<highscorelimits>
        <settogoldtime levelname="b" leveltype="one" difficulty="hard"/>
        <highscorelimit levelname="a" leveltype="two_deadly" beforeversion="2" limitbesttime="30"/>
        <other/><highscorelimit/></highscorelimits>)");
    ASSERT_TRUE(reply.value);
    const auto& [limits, gold] = *reply.value;
    ASSERT_EQ(limits.size(), 2u);
    // "two_deadly" is read as form 2 with the deadly flag. "one" is the default form, so the level
    // "b" below needs no more than its name.
    EXPECT_EQ(limits[0].level, (LevelKey{"a", 2, true}));
    EXPECT_EQ(limits[0].beforeGameVersion, 2);
    EXPECT_EQ(limits[0].limitTime, 30);
    EXPECT_EQ(limits[1].beforeGameVersion, 0);
    ASSERT_EQ(gold.size(), 1u);
    EXPECT_EQ(gold[0].level, LevelKey{"b"});
    EXPECT_EQ(gold[0].difficulty, 3);
}

TEST(ScoreRepliesTest, TakesTheFirstSectionOfEachKindInAnyOrder)
{
    // The section without scores comes first and appears again with two rows. One row with the
    // name "a" in the result shows that the second section was passed over. The names of the row
    // elements don't matter.
    const auto reply = readProfileScores(R"(<highscores>
        <nohighscores><x ln="a"/></nohighscores><hashighscores><y ln="b" s="5"/></hashighscores>
        <nohighscores><x/><x/></nohighscores></highscores>)");
    ASSERT_TRUE(reply.value && reply.value->withScore && reply.value->withoutScore);
    EXPECT_EQ(reply.value->withScore->at(0).score, 5);
    ASSERT_EQ(reply.value->withoutScore->size(), 1u);
    EXPECT_EQ(reply.value->withoutScore->at(0).board.levelName, "a");
}

TEST(ScoreRepliesTest, GivesAPlayerWithoutScoreNobodyElsesScore)
{
    const auto reply =
        readLevelScores(R"(<highscores><a name="Ann" score="900"/><b name="Bo"/></highscores>)");
    ASSERT_TRUE(reply.value);
    EXPECT_EQ(reply.value->at(0).score, 900);
    EXPECT_EQ(reply.value->at(1).name, "Bo");
    // The 900 of the row before must not be carried over to a row that has no score.
    EXPECT_EQ(reply.value->at(1).score, 0);
}
