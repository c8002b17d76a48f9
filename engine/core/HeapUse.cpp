#include "engine/core/HeapUse.h"

#include <malloc.h>

#include <cstddef>

extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

double HeapMegabytesInUse() {
    const bool sanitized = __sanitizer_get_current_allocated_bytes != nullptr;
    return (sanitized ? __sanitizer_get_current_allocated_bytes() : mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6;
}
