#include "game/player/crosshairs/AmmoCrosshairs.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerCooldown.h"
#include "game/presentation/rendering/ReplicateImage.h"

namespace ammo_crosshairs {

constexpr float kNearestMark = 35, kFarthestMark = 142;  // canvas units from the middle
constexpr float kThinnestMark = 0.25f, kThickestMark = 0.5f;

const PlayerCooldown* CannonCooldown() {
    const Player* walker = Game::GetWalker();
    return walker ? walker->GetPrimaryWeaponCooldown() : nullptr;
}

// `timer` falls from 1 to 0 as the charge comes back. `side` is -1 for the left mark.
void PlaceReloadMark(Image& mark, float side, float timer, Color color) {
    SceneObject& object = mark.Object();
    const Vec3 position = object.LocalPosition(), scale = object.LocalScale();
    object.SetLocalPosition({side * Math::Lerp(kNearestMark, kFarthestMark, timer), position.y, position.z});
    object.SetLocalScale({Math::Lerp(kThinnestMark, kThickestMark, 2 * timer), scale.y, scale.z});
    mark.SetColor(color);
}

}  // namespace ammo_crosshairs

void BrennetCrosshair::Describe(Fields<BrennetCrosshair>& f) {
    f.Base<BaseCrosshair>();
    FIELD(m_AmmoIndicator);
}

void BrennetCrosshair::OnFrame(float dt) {
    BaseCrosshair::OnFrame(dt);
    const Player* walker = Game::GetWalker();
    const PlayerCooldown* rounds = walker ? walker->GetBrennetWeaponCooldown() : nullptr;
    if (!rounds || !m_AmmoIndicator || rounds->GetMaxCharges() == 0) return;
    m_AmmoIndicator->SetFillAmount(static_cast<float>(rounds->GetNumCharges()) / rounds->GetMaxCharges());
}

void GatlingCrosshair::Describe(Fields<GatlingCrosshair>& f) {
    f.Base<BaseCrosshair>();
    FIELD(m_AmmoBar);
}

void GatlingCrosshair::OnFrame(float dt) {
    BaseCrosshair::OnFrame(dt);
    const PlayerCooldown* charges = ammo_crosshairs::CannonCooldown();
    if (!charges || !m_AmmoBar) return;
    if (m_AmmoBar->numCopies() != charges->GetMaxCharges()) m_AmmoBar->SetNumCopies(charges->GetMaxCharges());
    if (m_AmmoBar->litCount() != charges->GetNumCharges()) m_AmmoBar->SetLitCount(charges->GetNumCharges());
}

void CannonCrosshair::Describe(Fields<CannonCrosshair>& f) {
    f.Base<GatlingCrosshair>();
    FIELD(m_ReloadIndicatorL);
    FIELD(m_ReloadIndicatorR);
}

void CannonCrosshair::OnFrame(float dt) {
    using namespace ammo_crosshairs;
    GatlingCrosshair::OnFrame(dt);
    if (!m_ReloadIndicatorL || !m_ReloadIndicatorR) return;
    const PlayerCooldown* charges = CannonCooldown();
    const bool reloading = IsSwitchedOn() && charges && charges->GetNumCharges() <= 0;
    m_ReloadIndicatorL->SetEnabled(reloading);
    m_ReloadIndicatorR->SetEnabled(reloading);
    if (!reloading) return;

    const float timer = charges->GetTimerValue();
    Color color = m_ReloadIndicatorL->GetColor();  // tinted anew in every frame, as one of the crosshair's images
    color.a *= Math::Clamp01(4 * (1 - timer));
    PlaceReloadMark(*m_ReloadIndicatorL, -1, timer, color);
    PlaceReloadMark(*m_ReloadIndicatorR, 1, timer, color);
}
