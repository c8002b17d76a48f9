#include "engine/core/Recycled.h"

#include <algorithm>
#include <cstdlib>
#include <memory_resource>

namespace recycled {
namespace {

constexpr size_t kLargestSmall = 4 << 10;  // bytes, both; what is larger still comes from the heap each time
constexpr size_t kLargestKept = 4 << 20;
constexpr size_t kLargeBlocksAtOnce = 4;
// Bytes set aside at the first use, so that a frame with longer lists than any before it does not go to the heap
// either. The system gives their pages only when they are written to.
constexpr size_t kSmallReserve = 8 << 20;
constexpr size_t kLargeReserve = 32 << 20;

#ifdef __SANITIZE_ADDRESS__
// A pool would hide a use after the end from the sanitizer. This goes round `new`, whose calls tests count.
class Unpooled final : public std::pmr::memory_resource {
    void* do_allocate(size_t bytes, size_t alignment) override {
        void* memory = nullptr;
        if (posix_memalign(&memory, std::max(alignment, sizeof memory), bytes) != 0) throw std::bad_alloc();
        return memory;
    }
    void do_deallocate(void* memory, size_t, size_t) override { std::free(memory); }
    bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }
};
#endif

// The pools are never destroyed, so that they outlast all that they have handed out.
std::pmr::memory_resource& PoolFor([[maybe_unused]] size_t bytes) {
#ifdef __SANITIZE_ADDRESS__
    static Unpooled& unpooled = *new Unpooled;
    return unpooled;
#else
    using Pool = std::pmr::synchronized_pool_resource;
    using Reserve = std::pmr::monotonic_buffer_resource;
    static Pool& small = *new Pool({.largest_required_pool_block = kLargestSmall}, new Reserve(kSmallReserve));
    static Pool& large =
        *new Pool({.max_blocks_per_chunk = kLargeBlocksAtOnce, .largest_required_pool_block = kLargestKept},
                  new Reserve(kLargeReserve));
    if (bytes > kLargestKept) return *std::pmr::new_delete_resource();
    return bytes <= kLargestSmall ? small : large;
#endif
}

}  // namespace
}  // namespace recycled

void* detail::TakeRecycled(size_t bytes, size_t alignment) {
    return recycled::PoolFor(bytes).allocate(bytes, alignment);
}

void detail::GiveBackRecycled(void* memory, size_t bytes, size_t alignment) {
    recycled::PoolFor(bytes).deallocate(memory, bytes, alignment);
}
