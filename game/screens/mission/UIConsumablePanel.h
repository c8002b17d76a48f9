#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"

class Image;
class Sprite;
class TextLabel;
class ZRPauseFriendlyParticleSystem;
class ZRUIScreenButton;

// One blessing on the pre-mission screen: how many the player has, and whether it goes along. A tap leads to the shop.
class UIConsumablePanel final : public Component {
public:
    static constexpr float k_fConsumedAnimDuration = 0.45f;  // seconds
    static constexpr float k_fIconBounceAmount = 0.2f;

    static void Describe(Fields<UIConsumablePanel>& f);

    void Refresh();
    void RefreshIfNeeded();  // when the count has changed
    void IconTapped();
    bool TriggerActivateFXIfNeeded();  // both say whether there was anything to show
    bool TriggerConsumeBlessingAnimIfNeeded();
    void SetPreviouslyActive(bool active) { m_previouslyActive = active; }
    void SetInteractible(bool interactible);
    EConsumable GetConsumableType() const { return m_consumableType; }

    void OnFrame(float dt) override;

private:
    void ShowActive(bool active);

    EConsumable m_consumableType = EConsumable::BoostXP;
    Ref<ZRUIScreenButton> m_button;
    Ref<TextLabel> m_counter, m_nameLabel;
    Ref<Image> m_panel;
    std::shared_ptr<Sprite> m_panelSpriteInactive, m_panelSpriteActive;
    Ref<SceneObject> m_plus;  // offers the shop
    Ref<Image> m_plusBox;
    Ref<Image> m_activeBlessing, m_inactiveBlessing;
    Ref<ZRPauseFriendlyParticleSystem> m_sparkles, m_smoke;
    Ref<SceneObject> m_iconBounceRoot;
    Color m_availableColor = Color::White(), m_inactiveColor = Color::White();  // of the box

    bool m_toggledOn = false;
    bool m_previouslyActive = false;  // its arrival has been shown
    int m_count = 0;
    float m_bounceTimer = 0;  // both run down from 1
    bool m_consumed = false;
    float m_consumedTimer = 1;
};
