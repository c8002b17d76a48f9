#include "engine/core/Ref.h"

#include <algorithm>

namespace {
uint32_t g_slotCount = 1;
uint32_t g_slotCapacity = 1;
uint32_t g_firstFreeSlot = 0;
}  // namespace

// The table is never freed, so that a static Ref can be read at any time of the program's life.
constinit Referable::Slot Referable::s_nobody{};
constinit Referable::Slot* Referable::s_slots = &s_nobody;

Referable::Referable() {
    if (g_firstFreeSlot != 0) {
        m_slot = g_firstFreeSlot;
        g_firstFreeSlot = s_slots[m_slot].nextFree;
    } else {
        if (g_slotCount == g_slotCapacity) GrowSlots();
        m_slot = g_slotCount++;
    }
    s_slots[m_slot].owner = this;
}

Referable::~Referable() { RevokeRefs(); }

void Referable::RevokeRefs() {
    if (m_slot == 0) return;
    s_slots[m_slot] = {.generation = s_slots[m_slot].generation + 1, .nextFree = g_firstFreeSlot};
    g_firstFreeSlot = m_slot;
    m_slot = 0;
}

void Referable::GrowSlots() {
    constexpr uint32_t kFirstCapacity = 4096;
    g_slotCapacity = std::max(kFirstCapacity, g_slotCapacity * 2);
    Slot* grown = new Slot[g_slotCapacity]();
    std::copy_n(s_slots, g_slotCount, grown);
    if (s_slots != &s_nobody) delete[] s_slots;
    s_slots = grown;
}
