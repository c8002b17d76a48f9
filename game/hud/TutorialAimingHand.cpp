#include "game/hud/TutorialAimingHand.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/player/PlayerWeaponControl.h"

void TutorialAimingHand::Describe(Fields<TutorialAimingHand>& f) { f.Base<Component>(); }

void TutorialAimingHand::OnLateFrame(float) {
    const Canvas* canvas = Canvas::RootOf(Object());
    if (!canvas) return;
    const Vec2 lift = PlayerWeaponControl::GetInstance().GetAimPosition({}, 1);
    UIRect::Of(Object()).SetAnchoredPosition(-lift / canvas->PixelsPerUnit());
}
