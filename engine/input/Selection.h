#pragma once

class SceneObject;

// The one object that keys and pads act on. Its ISelectionHandlers hear when it no longer is.
class Selection {
public:
    // What a finger or the mouse has selected does not look so: the player knows where they pressed.
    enum class Look { Marked, Unmarked };

    static SceneObject* Current();
    static bool IsMarked();
    static void Set(SceneObject* object, Look look = Look::Marked);
    static void Clear() { Set(nullptr); }
};
