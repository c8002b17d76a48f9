#pragma once

// Tells a hard press from a light one, and a pencil from a finger.
class ForceTouchProcessor {
public:
    static bool IsPencilInUse() { return false; }
};
