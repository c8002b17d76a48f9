#include "tests/benchmarks/Allocations.h"

#include <cstdlib>
#include <new>

namespace Allocations {

thread_local long made = 0;

long Count() { return made; }

}  // namespace Allocations

[[gnu::noinline]] void* operator new(size_t size) {
    ++Allocations::made;
    return std::malloc(size ? size : 1);
}
// Its memory goes back through the plain `delete`, so the sanitizer's own form of it must not be left in place.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept { return operator new(size); }
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
[[gnu::noinline]] void* operator new(size_t size, std::align_val_t alignment) {
    ++Allocations::made;
    const auto unit = static_cast<size_t>(alignment);
    return std::aligned_alloc(unit, (size / unit + 1) * unit);
}
[[gnu::noinline]] void operator delete(void* memory, std::align_val_t) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t, std::align_val_t) noexcept { std::free(memory); }
