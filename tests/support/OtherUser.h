#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

namespace support {

// Permissions don't apply to root, so a test that runs as root acts as another user while this
// lives. The folder is opened to everybody.
class OtherUser {
public:
    explicit OtherUser(const std::string& folder)
    {
        std::filesystem::permissions(folder, std::filesystem::perms::all);
        isSwitched = geteuid() == 0 && setresuid(nobody, nobody, 0) == 0;
    }

    ~OtherUser()
    {
        if (isSwitched && setresuid(0, 0, 0) != 0)
            std::abort();
    }

    OtherUser(const OtherUser&) = delete;
    OtherUser& operator=(const OtherUser&) = delete;

private:
    static constexpr uid_t nobody = 65534;
    bool isSwitched = false;
};

}
