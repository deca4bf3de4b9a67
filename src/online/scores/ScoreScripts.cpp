/*
 * Binds names that scripts call to methods which turn the script's arguments into a ScoreRequest
 * and post it. Every route ends in the two-argument post, which starts an HttpRequest inside the
 * list `running` and gives the script an empty text. Methods that take the raw lua_State read
 * their own arguments, because a profile id may come as a number or as a text; the others receive
 * arguments already converted.
 */
#include "online/scores/ScoreScripts.h"

#include "host/Device.h"

using BGUI::HttpRequest;
using BGUI::scriptText;

namespace {

// The game hands numbers to scripts as floats, and Lua would write such an id as "42.0".
std::string profileIDText(lua_State* caller, int index)
{
    // lua_tointegerx also accepts a text such as "007", so the type check leaves texts to
    // scriptText and keeps this one from becoming "7". The float 42.0 gives "42"; 4.5 has no
    // integer form and goes to scriptText as well.
    int isWhole = 0;
    const lua_Integer id = lua_tointegerx(caller, index, &isWhole);
    return isWhole && lua_type(caller, index) == LUA_TNUMBER ? std::to_string(id)
                                                             : scriptText(caller, index);
}

}

ScoreScripts::ScoreScripts()
{
    bindings.add("printWebsite", *this, &ScoreScripts::luaPrintWebsite);
    bindings.add("validProfileName", *this, &ScoreScripts::luaValidProfileName);
    bindings.add("createProfile", *this, &ScoreScripts::luaCreateProfile);
    bindings.add("changeProfileName", *this, &ScoreScripts::luaChangeProfileName);
    bindings.add("getLevelRank", *this, &ScoreScripts::luaGetLevelRank);
    bindings.add("getLevelScores", *this, &ScoreScripts::luaGetLevelScores);
    bindings.add("submitScores", *this, &ScoreScripts::luaSubmitScores);
}

std::string ScoreScripts::luaPrintWebsite(const std::string& address)
{
    return post(address, host::device::setting("printwebsite"));
}

std::string ScoreScripts::luaValidProfileName(const std::string& name)
{
    return post(ScoreRequests::checkProfileName(name, std::nullopt));
}

std::string ScoreScripts::luaCreateProfile(const std::string& name)
{
    return post(ScoreRequests::createProfile(name));
}

std::string ScoreScripts::luaChangeProfileName(lua_State* caller)
{
    return post(ScoreRequests::renameProfile(profileIDText(caller, 1), scriptText(caller, 2)));
}

std::string ScoreScripts::luaGetLevelRank(lua_State* caller)
{
    return post(ScoreRequests::getLevelRank(profileIDText(caller, 1),
                                            {scriptText(caller, 2), scriptText(caller, 3)}));
}

std::string ScoreScripts::luaGetLevelScores(int startRank, int endRank,
                                            const std::string& levelName,
                                            const std::string& levelType)
{
    return post(ScoreRequests::getLevelScores(startRank, endRank, {levelName, levelType}));
}

// Tests the server with fixed times.
std::string ScoreScripts::luaSubmitScores(int profileID)
{
    ScoreUpload upload;
    // Both rows leave gameVersion empty, and `update` and `insert` stay absent, so the upload has
    // neither section.
    upload.looseRows = {{.board = {"ant_explode1", "one"}, .score = 100},
                        {.board = {"ant_explode1", "two"}, .score = 200}};
    // The upload does not wait for the reply to this request.
    post(ScoreRequests::getProfileScores(profileID));
    return post(ScoreRequests::setProfileScores(profileID, upload));
}

std::string ScoreScripts::post(const ScoreRequest& request)
{
    return post(request.getAddress(), request.body);
}

std::string ScoreScripts::post(const std::string& address, const std::string& body)
{
    // Finished requests stay in the list until the next post clears them out here. A std::list
    // keeps the busy ones at their addresses while others come and go.
    running.remove_if(
        [](const HttpRequest& request) { return request.getStatus() != HttpRequest::busy; });
    running.emplace_back().submitPost(address, body, HttpRequest::text);
    return {};
}
