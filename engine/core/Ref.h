#pragma once

#include <cassert>
#include <cstddef>
#include <cstdint>
#include <type_traits>

// The base of whatever a Ref can point at: scene objects, components, and any other class whose users may outlive it.
// Main thread only.
class Referable {
public:
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    // False once it has been destroyed, though its memory stays until the end of the frame.
    bool IsAlive() const { return m_slot != 0; }

protected:
    Referable();
    virtual ~Referable();

    // From here on every Ref to this reads as none.
    void RevokeRefs();

private:
    friend class RefBase;
    friend class ObjectCopier;

    struct Slot {
        uint32_t generation;
        uint32_t nextFree;
        Referable* owner;
        Referable* twin;  // its copy, while the tree it belongs to is being copied
    };
    static void GrowSlots();
    static Slot s_nobody;
    static Slot* s_slots;  // slot 0 is nobody's

    uint32_t m_slot;
};

// A Ref of any type, for the code that loads and copies fields.
class RefBase {
public:
    constexpr RefBase() = default;
    RefBase(void* pointer, const Referable& owner)
        : m_pointer(owner.m_slot ? pointer : nullptr),
          m_slot(owner.m_slot),
          m_generation(Referable::s_slots[m_slot].generation) {}

    void* Pointer() const { return Referable::s_slots[m_slot].generation == m_generation ? m_pointer : nullptr; }
    Referable* Owner() const { return Pointer() ? Referable::s_slots[m_slot].owner : nullptr; }

private:
    void* m_pointer = nullptr;
    uint32_t m_slot = 0;
    uint32_t m_generation = 0;
};

// A reference that reads as none once its target is destroyed. Everything that is kept across frames is kept this way.
// It converts to and from `T*`, so it is tested, compared and passed like one. T may be a base class, an interface of
// the target, or only forward-declared.
template <class T>
class Ref : public RefBase {
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* target) : RefBase(target ? To(*target) : RefBase()) {}
    template <class Derived>
    requires(!std::is_same_v<Derived, T> && std::is_convertible_v<Derived*, T*>) Ref(const Ref<Derived>& other)
        : Ref(other.Get()) {}

    T* Get() const { return static_cast<T*>(Pointer()); }
    operator T*() const { return Get(); }
    T& operator*() const { return *operator->(); }
    T* operator->() const {
        T* target = Get();
        assert(target && "a Ref that is none was followed");
        return target;
    }

private:
    static RefBase To(T& target) {
        void* pointer = const_cast<std::remove_const_t<T>*>(&target);
        if constexpr (std::is_base_of_v<Referable, T>) {
            return {pointer, target};
        } else {
            return {pointer, dynamic_cast<const Referable&>(target)};
        }
    }
};
