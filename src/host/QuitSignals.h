#pragma once

namespace host {

// While this object lives, SIGINT, SIGTERM and SIGHUP ask the game to end in order, so that it
// saves. After a second signal the process is killed unless it ends by itself within ten seconds.
class QuitSignals {
public:
    QuitSignals();
    ~QuitSignals();
    QuitSignals(const QuitSignals&) = delete;
    QuitSignals& operator=(const QuitSignals&) = delete;

    bool hasArrived() const;
};

}
