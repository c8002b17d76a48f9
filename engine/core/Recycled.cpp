#include "engine/core/Recycled.h"

#include <memory_resource>

namespace recycled {
namespace {

constexpr size_t kLargestSmall = 4 << 10;  // bytes, both; what is larger still comes from the heap each time
constexpr size_t kLargestKept = 4 << 20;
constexpr size_t kLargeBlocksAtOnce = 4;

// The pools are never destroyed, so that they outlast all that they have handed out.
std::pmr::memory_resource& PoolFor([[maybe_unused]] size_t bytes) {
#ifdef __SANITIZE_ADDRESS__
    return *std::pmr::new_delete_resource();  // a pool would hide a use after the end from the sanitizer
#else
    using Pool = std::pmr::synchronized_pool_resource;
    static Pool& small = *new Pool({.largest_required_pool_block = kLargestSmall});
    static Pool& large =
        *new Pool({.max_blocks_per_chunk = kLargeBlocksAtOnce, .largest_required_pool_block = kLargestKept});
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
