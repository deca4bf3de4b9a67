/*
 * Turns pairs of keys and texts into a small spreadsheet file in the strings folder, and drops the
 * string table before and after, so that no table outlives the texts it was made for.
 */
#pragma once

#include "core/files/Pathnames.h"
#include "core/text/StringTable.h"
#include "host/Files.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <initializer_list>
#include <string>
#include <utility>

namespace support {

// The game's English texts while it lives, for tests of what shows them. The folders come first:
//
//     support::GameFolders folders;
//     support::Texts texts{{"ok", "OK"}, {"no", "No"}};
class Texts {
public:
    Texts(std::initializer_list<std::pair<const char*, const char*>> texts)
    {
        // Keys and texts go into the XML as they are, so a "&" or "<" must be given as an entity.
        std::string rows;
        for (const auto& [key, text] : texts)
            rows += std::string("<Row><Cell><Data>") + key + "</Data></Cell><Cell><Data>" + text +
                    "</Data></Cell></Row>";

        const std::string& folder = BGUI::Pathnames::instance().getStringsFolder();
        // This call needs the full path, whereas writeAtomic is given the path from the asset
        // root.
        std::filesystem::create_directories(host::files::assetRoot() + folder);
        const bool isWritten = host::files::writeAtomic(folder + "english_strings.xml",
                                                        "<Workbook><Worksheet><Table>" + rows +
                                                            "</Table></Worksheet></Workbook>");
        EXPECT_TRUE(isWritten);
        BGUI::StringTable::deleteInstance();
    }
    ~Texts() { BGUI::StringTable::deleteInstance(); }

    Texts(const Texts&) = delete;
    Texts& operator=(const Texts&) = delete;
};

}
