#include "host/QuitSignals.h"

#include <unistd.h>

#include <atomic>
#include <csignal>

namespace host {

namespace {

// A closing terminal often sends two signals at once, and the save should still finish. On a busy disk it can
// take seven seconds.
constexpr unsigned graceSeconds = 10;

std::atomic<int> signalCount = 0;

void onSignal(int)
{
    if (++signalCount == 2)
        alarm(graceSeconds); // SIGALRM has no handler, so it kills the process
}

// Signals that the parent process told us to ignore, as nohup does, stay ignored.
void setHandler(void (*handler)(int))
{
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        if (std::signal(signal, handler) == SIG_IGN)
            std::signal(signal, SIG_IGN);
    }
}

}

QuitSignals::QuitSignals()
{
    signalCount = 0;
    setHandler(onSignal);
}

QuitSignals::~QuitSignals()
{
    setHandler(SIG_DFL);
    alarm(0);
}

bool QuitSignals::hasArrived() const
{
    return signalCount > 0;
}

}
