#pragma once

#include <cstddef>

// How often this thread has asked for memory with `new`, for tests of what must not. Always 0 under the sanitizers,
// which count for themselves.
std::size_t AllocationCount();
