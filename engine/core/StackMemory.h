#pragma once

#include <cstddef>
#include <memory_resource>

// Room for a function's short lists, which go to the heap only when they outgrow it:
//
//     StackMemory memory;
//     std::pmr::vector<Component*> found(&memory);
class StackMemory final : public std::pmr::monotonic_buffer_resource {
public:
    StackMemory() : monotonic_buffer_resource(m_bytes, sizeof m_bytes) {}

private:
    alignas(std::max_align_t) std::byte m_bytes[2048];
};
