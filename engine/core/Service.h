#pragma once

#include <cassert>

// The base of a class that exists once while its owner keeps it, and is reached from anywhere: `Input::Instance()`.
template <class T>
class Service {
public:
    Service(const Service&) = delete;
    Service& operator=(const Service&) = delete;

    static bool Exists() { return s_instance != nullptr; }
    static T& Instance() {
        assert(s_instance && "a service was used outside its life");
        return static_cast<T&>(*s_instance);
    }

protected:
    Service() {
        assert(!s_instance && "a service was made twice");
        s_instance = this;
    }
    ~Service() { s_instance = nullptr; }

private:
    static inline Service* s_instance = nullptr;
};
