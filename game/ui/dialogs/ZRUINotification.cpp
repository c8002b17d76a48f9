/*
 * Runs a toast's clock: Open starts it at zero and shows the object, and OnFrame counts real time
 * up to m_duration and hides it.
 */
#include "game/ui/dialogs/ZRUINotification.h"

#include "engine/app/Engine.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"

void ZRUINotification::Describe(Fields<ZRUINotification>& f) {
    f.Base<Component>();
    FIELD(m_duration);
}

void ZRUINotification::Open() {
    m_open = true;
    m_timer = 0;
    Object().SetActive(true);
}

void ZRUINotification::OnFrame(float) {
    if (Engine::Instance().IsPaused()) return;  // whoever looks at another window has yet to read it
    m_timer += RealTime::deltaTime();
    if (!HasExpired()) return;
    // The hook runs while the toast is still open and active.
    OnExpiry();
    m_open = false;
    Object().SetActive(false);
}
