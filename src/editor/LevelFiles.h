#pragma once

#include <memory>
#include <string>
#include <vector>

class Level;

// The files of levels as the editor sees them. A name has neither folder nor extension.
namespace levelFiles {

std::string levelFolder();
std::string multiLevelFolder();

bool isPlainName(const std::string& name); // one file name, which can't lead to another folder
bool exists(const std::string& folder, const std::string& name);
std::vector<std::string> list(const std::string& folder);

// Both return a level in editing mode. Level::isComplete tells how the loading went.
std::unique_ptr<Level> makeEmpty();
std::unique_ptr<Level> load(const std::string& name);

}
