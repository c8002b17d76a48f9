#pragma once

#include <functional>

// The way back from other threads: what is posted runs early in the next frame, in the order of posting.
class MainThread {
public:
    static bool IsCurrent();
    static void Post(std::function<void()> work);

private:
    friend class Engine;
    static void RunPosted();
    static void DropPosted();
};
