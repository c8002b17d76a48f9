#include "game/mission/host/ControlsReminder.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/hud/TutorialHUD.h"
#include "game/presentation/input/ForceTouchProcessor.h"

namespace controls_reminder {

constexpr float kMinDisplay = 2;  // real seconds

}  // namespace controls_reminder

ControlsReminder::Kind ControlsReminder::Needed() {
    const GameDataSettings& seen = GameData::GetInstance().GetSettings();
    const bool pencilInUse = ForceTouchProcessor::IsPencilInUse();
    const bool pencilDevice = ForceTouchProcessor::IsPencilAvailable();
    const bool knowsPencil = seen.SeenTutorial_Cannon_Pencil && seen.SeenTutorial_Zoom_Pencil;
    const bool knowsPressure = seen.SeenTutorial_Cannon_3DTouch && seen.SeenTutorial_Zoom_3DTouch;
    const bool knowsFingers = seen.SeenTutorial_Cannon_TwoFingers;
    const bool knowsCannon = seen.SeenTutorial_Cannon_Pencil || seen.SeenTutorial_Cannon_3DTouch || knowsFingers;
    if (!knowsCannon) return Kind::None;
    if (pencilDevice && pencilInUse && !knowsPencil) return Kind::Pencil;
    const bool wantsFingers = pencilDevice ? !pencilInUse : knowsPencil && !knowsPressure;
    return wantsFingers && !knowsFingers ? Kind::Touch : Kind::None;
}

bool ControlsReminder::Process(TutorialHUD* overlay) {
    if (m_shown == Kind::None) {
        Show(overlay, Needed());
        return m_shown == Kind::None;
    }
    const bool pressed = Input::IsHeld(MouseButton::Left) || Input::IsHeld(MouseButton::Right);
    if (!pressed || Time::RealSinceStart() - m_shownSince < controls_reminder::kMinDisplay) return false;
    GameDataSettings& seen = GameData::GetInstance().GetSettings();
    if (m_shown == Kind::Pencil) seen.SeenTutorial_Cannon_Pencil = seen.SeenTutorial_Zoom_Pencil = true;
    if (m_shown == Kind::Touch) seen.SeenTutorial_Cannon_TwoFingers = true;
    Show(overlay, Kind::None);
    return true;
}

void ControlsReminder::Show(TutorialHUD* overlay, Kind kind) {
    m_shown = kind;
    m_shownSince = Time::RealSinceStart();
    if (!overlay) return;
    overlay->TogglePencilControlsReminder(kind == Kind::Pencil);
    overlay->ToggleBasicTouchControlsReminder(kind == Kind::Touch);
}
