/*
 * Shows the stock of one consumable and animates its icon. Refresh copies count and toggle from
 * the game data into the widgets, the two Trigger methods start particles and timers, and OnFrame
 * turns the timers into the icon's scale. Count and toggle are copies, so a change in the data
 * shows only after the next Refresh; RefreshIfNeeded compares the count alone.
 */
#include "game/screens/mission/UIConsumablePanel.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/animation/ParticleHelpers.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/screens/mission/UIScreen_PreMission.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace consumable_panel {

constexpr float kBounceRate = 3;  // per second
constexpr float kPi = 3.14159265f;

const GameDataConsumable* Record(EConsumable type) { return GameData::GetInstance().GetConsumables().Get(type); }

}  // namespace consumable_panel

void UIConsumablePanel::Describe(Fields<UIConsumablePanel>& f) {
    f.Base<Component>();
    FIELD(m_consumableType);
    FIELD(m_button).Required();
    FIELD(m_counter).Required();
    FIELD(m_nameLabel).Required();
    FIELD(m_panel).Required();
    FIELD(m_panelSpriteInactive);
    FIELD(m_panelSpriteActive);
    FIELD(m_plus).Required();
    FIELD(m_plusBox).Required();
    FIELD(m_activeBlessing).Required();
    FIELD(m_inactiveBlessing).Required();
    FIELD(m_sparkles).Required();
    FIELD(m_smoke).Required();
    FIELD(m_iconBounceRoot).Required();
    FIELD(m_availableColor);
    FIELD(m_inactiveColor);
    OPERATION(IconTapped);
}

void UIConsumablePanel::Refresh() {
    const GameDataConsumable* record = consumable_panel::Record(m_consumableType);
    if (!record) return;
    m_count = record->GetCount();
    // A blessing that is switched on but has run out counts as off.
    m_toggledOn = m_count > 0 && record->IsToggledOn();
    m_consumed = false;
    m_consumedTimer = 1;
    m_nameLabel->SetText(GameText::Get(record->GetNameStringId()));
    m_counter->SetText(fmt::to_string(m_count));
    m_counter->Object().SetActive(m_count > 0);
    m_plus->SetActive(m_count <= 0);
    m_plusBox->SetColor(m_count > 0 ? m_availableColor : m_inactiveColor);
    m_panel->SetSprite(m_toggledOn ? m_panelSpriteActive : m_panelSpriteInactive);
    ShowActive(m_toggledOn);
}

void UIConsumablePanel::ShowActive(bool active) {
    m_activeBlessing->Object().SetActive(active);
    m_inactiveBlessing->Object().SetActive(!active);
}

void UIConsumablePanel::RefreshIfNeeded() {
    const GameDataConsumable* record = consumable_panel::Record(m_consumableType);
    if (record && record->GetCount() != m_count) Refresh();
}

void UIConsumablePanel::IconTapped() {
    ZRUIScreenButton::PlaySound(EUIButtonAudio::Nav);
    if (UIScreen_PreMission* screen = UIScreen_PreMission::GetInstance()) screen->GoToShop(m_consumableType);
}

bool UIConsumablePanel::TriggerActivateFXIfNeeded() {
    // The order of the tests matters: a panel that is off returns before std::exchange, so the
    // flag is not used up and the effect still comes once the blessing is on.
    // SetPreviouslyActive(false) lets it play again.
    if (!m_toggledOn || std::exchange(m_previouslyActive, true)) return false;
    m_sparkles->Play();
    m_bounceTimer = 1;
    return true;
}

bool UIConsumablePanel::TriggerConsumeBlessingAnimIfNeeded() {
    if (!m_toggledOn) return false;
    // Refresh has to come first: it clears m_consumed, and shows the blessing as off if the last
    // one has been spent. The two lines below put both right for the animation.
    Refresh();
    ShowActive(true);
    m_consumed = true;
    m_smoke->Play();
    return true;
}

void UIConsumablePanel::SetInteractible(bool interactible) { m_button->SetInteractable(interactible); }

void UIConsumablePanel::OnFrame(float) {
    using namespace consumable_panel;
    const float dt = Time::UnscaledDelta();  // the mission waits
    const auto swell = [](float progress) { return k_fIconBounceAmount * std::sin(kPi * progress); };
    // It runs from 1 to 0 in a third of a second. The sine is 0 at both ends, so the icon grows to
    // 1.2 halfway and settles at 1.
    m_bounceTimer = std::max(0.f, m_bounceTimer - kBounceRate * dt);
    float scale = 1 + swell(m_bounceTimer);
    if (m_consumed) {
        m_consumedTimer = std::max(0.f, m_consumedTimer - dt / k_fConsumedAnimDuration);
        // Halfway through the 0.45 seconds this is 0.5 + 0.2 = 0.7. At the end both terms are 0,
        // and the icon stays gone until the next Refresh.
        scale *= m_consumedTimer + swell(m_consumedTimer);
    }
    m_iconBounceRoot->SetLocalScale(Vec3(scale));
}
