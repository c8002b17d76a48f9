#include "tests/benchmarks/Allocations.h"

#include <cstdlib>

namespace Allocations {

thread_local long made = 0;

long Count() { return made; }

}  // namespace Allocations

[[gnu::noinline]] void* operator new(size_t size) {
    ++Allocations::made;
    return std::malloc(size ? size : 1);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
