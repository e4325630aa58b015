#pragma once

#include <cstddef>

// Returns how many allocations this thread has made with `new`, for tests of code that must not allocate. Always 0
// under the sanitizers, which replace `new` themselves.
std::size_t AllocationCount();
