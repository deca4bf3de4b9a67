#include "host/StandardFiles.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <unistd.h>

// Otherwise a game that was started without a terminal would write its log into a saved file.
TEST(StandardFiles, NoOtherFileTakesThePlaceOfAClosedOne)
{
    for (const int standard : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
        const int kept = dup(standard);
        close(standard);
        host::secureStandardFiles();
        const int next = open("/dev/null", O_RDONLY);
        dup2(kept, standard);
        close(kept);
        close(next);
        EXPECT_GT(next, STDERR_FILENO) << standard;
    }
}
