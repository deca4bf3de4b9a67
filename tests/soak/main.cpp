// soak SEED [FRAMES]: lets a monkey and the pilot loose on the game, and prints what they do. It ends
// with status 0 unless something went wrong. scripts/soak runs it for many seeds side by side.

#include "host/Log.h"
#include "soak/Session.h"

#include <cstdio>

int main(int argc, char** argv)
{
    constexpr int usualFrames = 10'000; // less than three minutes of play

    if (argc != 2 && argc != 3) {
        std::fprintf(stderr, "usage: %s SEED [FRAMES]\n", argv[0]);
        return 2;
    }
    host::setLogSink([](host::LogPriority priority, std::string_view tag, std::string_view text) {
        if (priority >= host::LogPriority::warning)
            soak::fail("logged: " + std::string(tag) + ": " + std::string(text));
    });

    soak::Session session(unsigned(std::strtoul(argv[1], nullptr, 10)));
    session.run(argc == 3 ? std::atoi(argv[2]) : usualFrames);
}
