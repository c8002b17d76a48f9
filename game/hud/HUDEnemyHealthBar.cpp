/*
 * Shows one enemy's name, level, faction and health in a bar. Process asks AttackableObjectManager
 * for the current enemy and, when that has changed, has Follow fill in the parts that stay fixed;
 * after that only the fill is updated. Once there is no enemy, the bar fades out with its last
 * contents and is then switched off.
 */
#include "game/hud/HUDEnemyHealthBar.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/Markup.h"
#include "engine/text/TextLabel.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/text/GameText.h"
#include "game/mission/host/Game.h"

namespace hud_enemy_health_bar {

// In a match the enemy is another player, with the name that he gave his knight.
bool IsRival(const AttackableObject& unit) { return Game::IsInMultiplayer() && unit.IsEnemyKnight(); }

}  // namespace hud_enemy_health_bar

void HUDEnemyHealthBar::Describe(Fields<HUDEnemyHealthBar>& f) {
    f.Base<Component>();
    FIELD(m_barFill).Required();
    FIELD(m_barLabel).Required();
    FIELD(m_barRoot).Required();
    FIELD(m_iconUlvek).Required();
    FIELD(m_iconZovov).Required();
    FIELD(m_iconNeutral).Required();
}

std::string HUDEnemyHealthBar::NameOf(const AttackableObject& unit) {
    // A rival's name is typed by a player, so it is escaped lest it be read as markup. Other units
    // carry a text key, which is looked up.
    return hud_enemy_health_bar::IsRival(unit) ? Markup::Escape(unit.DisplayName) : GameText::Get(unit.DisplayName);
}

void HUDEnemyHealthBar::Reset() {
    m_EnemyForHealthBar = nullptr;
    m_fade = 0;
    m_barRoot->Object().SetActive(false);
    for (Image* icon : {m_iconUlvek, m_iconZovov, m_iconNeutral}) icon->SetEnabled(false);
    m_barFill->SetFillAmount(0);
}

void HUDEnemyHealthBar::Process() {
    constexpr float kFadeRate = 4;  // alpha per second
    if (const AttackableRef& enemy = AttackableObjectManager::GetCurrentEnemyForHealthBar();
        enemy != m_EnemyForHealthBar)
        Follow(enemy);

    if (m_EnemyForHealthBar) {
        const AttackableObject* unit = UnitOf(m_EnemyForHealthBar);
        // Without initial health there is no share to work out, and dividing by it would fail, so
        // the fill stays as it was.
        if (unit && unit->GetInitialHP() <= 0) return;
        // A unit that vanishes while it is still followed counts as having no health.
        const float health = unit ? unit->GetHP() / unit->GetInitialHP() : 0;
        // The limits leave out the ends of the artwork: half health gives 0.515. No health gives 0
        // and not the lower limit, so that nothing is left showing.
        m_barFill->SetFillAmount(health > 0 ? Math::Lerp(k_fBarFillMin, k_fBarFillMax, health) : 0);
    } else if (m_fade > 0) {
        // At this rate a full bar is gone in a quarter of a second.
        m_fade -= kFadeRate * Time::Delta();
        m_barRoot->SetAlpha(m_fade);
        m_barRoot->Object().SetActive(m_fade > 0);
    }
}

void HUDEnemyHealthBar::Follow(const AttackableRef& enemy) {
    const AttackableObject* unit = UnitOf(enemy);
    // A reference whose unit is gone is stored as none, which lets Process start the fade.
    m_EnemyForHealthBar = unit ? enemy : nullptr;
    if (!unit) return;
    // A rival is of whatever faction his knight must be to be fought.
    const bool isRival = hud_enemy_health_bar::IsRival(*unit);
    m_iconUlvek->SetEnabled(!isRival && unit->Faction == FactionType::Ulvek);
    m_iconZovov->SetEnabled(!isRival && unit->Faction == FactionType::Zovov);
    // Relies on the order of FactionType: whatever comes after Ulvek gets the neutral icon.
    m_iconNeutral->SetEnabled(isRival || unit->Faction > FactionType::Ulvek);
    m_barLabel->SetText(GameText::Format("STR_LEVELABBREVIATED", NameOf(*unit), unit->GetLevel()));
    m_fade = 1;
    m_barRoot->SetAlpha(1);
    m_barRoot->Object().SetActive(true);
}
