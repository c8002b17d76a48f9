#pragma once

#include "engine/math/Math.h"

class SceneObject;

// What stands in for an editor: scenes are loaded again when a file that they use changes, and F1 logs the object under
// the pointer with its file and line. An installed game may be updated while it runs, and looks at no file again.
class AuthoringAids {
public:
    AuthoringAids();

    // The topmost graphic, or else the nearest thing that a camera draws there.
    static SceneObject* ObjectAt(Vec2 screenPoint);
    static void ReloadScenes();

    void Process();

private:
    const bool m_watchesFiles;
    double m_nextLookAtFiles = 0;  // unscaled time
};
