/*
 * Keeps small health bars over units, at most one for each. ActivateBar renews a unit's bar or
 * takes a new one from the pool, and from then on the bar runs itself: it follows its unit each
 * late frame, counts down, and asks its parent to remove it when its time is up. The parent's list
 * and the pool have to change together, so bars leave through RemoveBar or Reset.
 */
#include "game/hud/HUDFloatingHealthBars.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/hud/HUD.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

namespace hud_floating_bars {
namespace {

// Seconds.
constexpr float kLifeTime = 1.5f;
constexpr float kFadeTime = 0.5f;  // the last of them

bool IsDuelShown() { return Game::GetWalker() && Game::GetWalker()->IsDuelShown(); }

}  // namespace
}  // namespace hud_floating_bars

void HUDFloatingHealthBar::Describe(Fields<HUDFloatingHealthBar>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_barFill).Required();
    FIELD(m_canvasGroup).Required();
}

void HUDFloatingHealthBar::Init(HUDFloatingHealthBars& parent, AttackableRef unit) {
    m_parent = &parent;
    m_attackableRef = std::move(unit);
    ResetTimer();
    // A step of no time sets position, fill and alpha at once, so that a reused bar doesn't show
    // its former unit's state.
    OnLateFrame(0);
}

void HUDFloatingHealthBar::ResetTimer() { m_lifeTime = hud_floating_bars::kLifeTime; }

void HUDFloatingHealthBar::OnLateFrame(float dt) {
    using namespace hud_floating_bars;
    if (!m_parent) return;
    const AttackableObject* unit = UnitOf(m_attackableRef);
    m_lifeTime -= dt;
    // Returns right away, because the bar now belongs to the pool. A bar that was enabled again
    // has a timer of 0 and so ends here on its next step.
    if (!unit || m_lifeTime < 0 || IsDuelShown()) return m_parent->RemoveBar(*this);
    // Death cuts the remaining time to the fade, but never lengthens it.
    if (unit->IsDead()) m_lifeTime = std::min(m_lifeTime, kFadeTime);
    Object().SetLocalPosition(Vec3(HUD::WorldToCanvas(unit->GetWorldHealthBarPos()), 0));
    m_barFill->SetFillAmount(Math::Lerp(k_fMinFill, k_fMaxFill, unit->GetHP() / unit->GetInitialHP()));
    // The ratio starts at 3 and stays above 1 until the last half second; with 0.25 seconds left
    // it is 0.5.
    m_canvasGroup->SetAlpha(m_lifeTime / kFadeTime);
}

void HUDFloatingHealthBars::Describe(Fields<HUDFloatingHealthBars>& f) {
    f.Base<Component>();
    FIELD(m_activeBarParent).Required();
    FIELD(m_barTemplate).Required();
}

void HUDFloatingHealthBars::ActivateBar(const AttackableRef& handle) {
    const AttackableObject* unit = UnitOf(handle);
    if (!unit || unit->IsDead() || hud_floating_bars::IsDuelShown()) return;
    for (HUDFloatingHealthBar* bar : m_bars)
        if (bar->GetAttackableRef() == handle) return bar->ResetTimer();

    SceneObject& copy = ZRPoolManager::AllocFromPool(m_barTemplate->Object(), m_activeBarParent, {}, {});
    copy.SetLocalScale(Vec3(1));
    // The bar is listed before Init runs, since Init takes a first step that may call RemoveBar.
    m_bars.emplace_back(copy.Get<HUDFloatingHealthBar>())->Init(*this, handle);
}

void HUDFloatingHealthBars::RemoveBar(HUDFloatingHealthBar& bar) {
    std::erase(m_bars, &bar);
    ZRPoolManager::ReturnToPool(bar.Object());
}

void HUDFloatingHealthBars::Reset() {
    // The list is emptied first so that it doesn't refer to destroyed bars. These are not given
    // back to the pool.
    m_bars.clear();
    for (SceneObject* bar : m_activeBarParent->Children()) bar->Destroy();
}
