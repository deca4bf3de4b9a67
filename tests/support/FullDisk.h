#pragma once

#include <csignal>
#include <sys/resource.h>

namespace support {

// While it lives, no file of this process grows beyond `bytesPerFile`, as if the disk were full.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytesPerFile = 0)
    {
        std::signal(SIGXFSZ, SIG_IGN); // so that the write fails instead of the process
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small = {bytesPerFile, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }

    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit before;
};

}
