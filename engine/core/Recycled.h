#pragma once

#include <cstddef>
#include <memory>
#include <vector>

// For what every frame makes and drops again, such as its lists of draws. Memory that is given back is kept for the
// next that asks for as much, so a frame like the last one takes nothing from the heap. Any thread may use it.
//
//     RecycledVector<Camera*> cameras;
//     auto pass = MakeRecycled<RenderPass>(kind, target);

namespace detail {
void* TakeRecycled(size_t bytes, size_t alignment);
void GiveBackRecycled(void* memory, size_t bytes, size_t alignment);
}  // namespace detail

template <class T>
struct RecyclingAllocator {
    using value_type = T;

    RecyclingAllocator() = default;
    template <class Other>
    RecyclingAllocator(const RecyclingAllocator<Other>&) {}

    T* allocate(size_t count) { return static_cast<T*>(detail::TakeRecycled(count * sizeof(T), alignof(T))); }
    void deallocate(T* memory, size_t count) { detail::GiveBackRecycled(memory, count * sizeof(T), alignof(T)); }
    bool operator==(const RecyclingAllocator&) const = default;
};

template <class T>
using RecycledVector = std::vector<T, RecyclingAllocator<T>>;

template <class T, class... Args>
std::shared_ptr<T> MakeRecycled(Args&&... args) {
    return std::allocate_shared<T>(RecyclingAllocator<T>(), std::forward<Args>(args)...);
}
