#pragma once

#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Service.h"
#include "engine/math/Math.h"

class SceneObject;
class Selectable;

// Moves the selection among the widgets by the arrow keys, a pad's cross or its left stick, and submits by Return or A.
// Only what a finger could reach takes part, so a dialog that covers the screen keeps the selection to itself. Until
// the player points again, the selection follows by itself: onto what opens, and back to where it was when that closes.
class KeyNavigation : public Service<KeyNavigation> {
public:
    // Off, for a while in which the game itself has a use for these keys.
    static void SetEnabled(bool enabled) { Instance().m_enabled = enabled; }
    // While a page slides in, or the selection would begin on whatever of it is the first in reach.
    static void AwaitPage(bool isComing);
    // What was selected on that page, which opens with something new: the selection begins by its start priorities.
    static void Forget(const SceneObject& page);
    static bool SubmitWentDown();  // Return or A, also while this is off or a text is entered
    static bool BackWentDown();    // Escape or B, unless it ends the entry of a text. Escape counts while this is off.

    static bool HasFollowed() { return Instance().m_hasFollowed; }  // to where it is, and no key has moved it since

    void Process();

private:
    Vec2 DueDirection();
    void FollowWhatIsShown(bool steered);

    bool m_enabled = true;
    bool m_awaitsPage = false;
    bool m_wasEnteringText = false;
    bool m_steering = false;  // the keys were used more lately than a pointer
    bool m_hasFollowed = false;
    Vec2 m_heldDirection;
    float m_untilRepeat = 0;  // unscaled seconds
    Ref<Selectable> m_lastSelected;
    std::vector<Ref<Selectable>> m_trail;  // those that were covered or hidden while selected, the latest last
};
