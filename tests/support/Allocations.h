#pragma once

namespace support {

// How often the program has asked for memory so far. Benchmarks only: tests keep the sanitizer's own
// bookkeeping.
long allocations();

}
