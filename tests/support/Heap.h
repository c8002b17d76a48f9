#pragma once

#include <malloc.h>

#include <cstdint>

// Nothing under the address sanitizer, which has a heap and a check for leaks of its own.
inline int64_t BytesInUse() {
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<int64_t>(heap.uordblks + heap.hblkhd);
}
