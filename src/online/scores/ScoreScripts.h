#pragma once

#include "online/HttpRequest.h"
#include "online/scores/ScoreRequests.h"
#include "scripting/ScriptBindings.h"

#include <list>
#include <string>

// The script functions that post to the score server. A script can't wait for the network, so each
// returns an empty text at once; its request runs on, and the reply is dropped.
class ScoreScripts {
public:
    ScoreScripts();

private:
    std::string luaPrintWebsite(const std::string& address);
    std::string luaValidProfileName(const std::string& name);
    std::string luaCreateProfile(const std::string& name);
    std::string luaChangeProfileName(lua_State* caller);
    std::string luaGetLevelRank(lua_State* caller);
    std::string luaGetLevelScores(int startRank, int endRank, const std::string& levelName,
                                  const std::string& levelType);
    std::string luaSubmitScores(int profileID);

    // Both return what the script gets.
    std::string post(const ScoreRequest& request);
    std::string post(const std::string& address, const std::string& body);

    std::list<BGUI::HttpRequest> running;
    ScriptBindings bindings;
};
