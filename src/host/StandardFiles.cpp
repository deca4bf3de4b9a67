#include "host/StandardFiles.h"

#include <fcntl.h>
#include <unistd.h>

#include <csignal>

namespace host {

void secureStandardFiles()
{
    // A new file takes the lowest free number. If standard error is closed, that may be the connection
    // to the display, and a library's message would then be written into it.
    int file = 0;
    while (file >= 0 && file <= STDERR_FILENO)
        file = ::open("/dev/null", O_RDWR);
    ::close(file);

    // Writing to a log that nobody reads any more should fail, not end the game unsaved. Programs that
    // the game starts would inherit SIG_IGN, but no handler.
    std::signal(SIGPIPE, [](int) {});
}

}
