/*
 * Builds the requests to the score server, each a page path and an XML body put together as text.
 * Values are escaped in `field` and `attribute`, and `element` wraps markup that is already
 * finished. Most bodies are a list of fields, while the score upload describes its rows by
 * attributes. A value that is not set leaves no trace in the body.
 */
#include "online/scores/ScoreRequests.h"

#include "core/text/Text.h"
#include "online/HttpRequest.h"

using BGUI::intToString;

namespace {

std::string escaped(std::string text)
{
    // The ampersand must come first. Later it would also hit the ones that the other replacements
    // insert, and "<" would end up as "&amp;lt;".
    BGUI::searchAndReplace(text, "&", "&amp;");
    BGUI::searchAndReplace(text, "<", "&lt;");
    BGUI::searchAndReplace(text, ">", "&gt;");
    BGUI::searchAndReplace(text, "\"", "&quot;");
    return text;
}

std::string element(const std::string& name, const std::string& markup)
{
    // The markup goes in as it is, since escaping it here would destroy nested elements.
    return "<" + name + ">" + markup + "</" + name + ">";
}

// Fields and attributes without a value are left out.
using Value = std::optional<std::string>;

Value number(std::optional<int> value)
{
    return value ? Value(intToString(*value)) : std::nullopt;
}

std::string field(const std::string& name, const Value& value)
{
    // An empty string is still a value and gives an element with nothing in it.
    return value ? element(name, escaped(*value)) : "";
}

std::string attribute(const std::string& name, const Value& value)
{
    // The leading space lets attributes be strung together directly after the element's name.
    return value ? " " + name + "=\"" + escaped(*value) + "\"" : "";
}

// `write` is `field` or `attribute`.
std::string describe(const BoardName& board, std::string (*write)(const std::string&, const Value&))
{
    // The same three names identify a board everywhere: as fields when a rank or page is
    // requested, as attributes in an upload.
    return write("levelname", board.levelName) + write("leveltype", board.levelType) +
           write("difficulty", board.difficulty);
}

std::string describe(const ScoreUpload::Rows& rows)
{
    std::string markup;
    for (const ScoreRow& row : rows)
        markup += "<levelscore" + describe(row.board, attribute) +
                  attribute("gameversion", number(row.gameVersion)) +
                  attribute("score", number(row.score)) + " />";
    return markup;
}

ScoreRequest request(const char* path, const std::string& fields)
{
    return {path, element("request", fields)};
}

}

std::string ScoreRequest::getAddress() const
{
    return BGUI::serverAddress("scores") + path;
}

namespace ScoreRequests {

std::string levelType(const LevelKey& level)
{
    // Two players on a deadly level give "two_deadly". Any number of players other than 1 counts
    // as two.
    return std::string(level.numPlayers == 1 ? "one" : "two") + (level.deadly ? "_deadly" : "");
}

ScoreRequest checkProfileName(const std::string& name, std::optional<int> profileID)
{
    return request("validprofilename.htm",
                   field("profilename", name) + field("profileid", number(profileID)));
}

ScoreRequest createProfile(const std::string& name)
{
    return request("createprofilename.htm", field("profilename", name));
}

ScoreRequest renameProfile(const std::string& profileID, const std::string& newName)
{
    return request("changeprofilename.htm",
                   field("profileid", profileID) + field("newprofilename", newName));
}

ScoreRequest getLimits(const std::string& name, int profileID)
{
    return request("gethighscorelimits.htm",
                   field("profilename", name) + field("profileid", number(profileID)));
}

ScoreRequest getProfileScores(int profileID)
{
    return request("getprofilescores.htm", field("profileid", number(profileID)));
}

ScoreRequest setProfileScores(int profileID, const ScoreUpload& upload)
{
    std::string profile = "<profile" + attribute("profileid", number(profileID)) + ">";
    // A section that is set but has no rows is still written, as an empty element; one that is not
    // set is left out.
    if (upload.update)
        profile += element("update", describe(*upload.update));
    if (upload.insert)
        profile += element("insert", describe(*upload.insert));
    // The loose rows stand directly in the profile, after both sections.
    profile += describe(upload.looseRows) + "</profile>";
    // Does not go through `request`, because the outer element has another name here.
    return {"setprofilescores.htm", element("updatescores", profile)};
}

ScoreRequest getLevelRank(const std::string& profileID, const BoardName& board)
{
    return request("getlevelrank.htm", field("profileid", profileID) + describe(board, field));
}

ScoreRequest getLevelScores(int startRank, int endRank, const BoardName& board)
{
    return request("getlevelscores.htm", field("startrank", number(startRank)) +
                                             field("endrank", number(endRank)) +
                                             describe(board, field));
}

}
