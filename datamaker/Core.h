#pragma once

namespace datamaker {

// A job that has its own thread holds one of these while it works, and waits for it if none is free.
// There are half as many as this process may use cores, since the compilers are at work beside it and a
// picture or a song takes up to 200 MB meanwhile.
class Core {
public:
    Core();
    ~Core();
    Core(const Core&) = delete;
    Core& operator=(const Core&) = delete;
};

}
