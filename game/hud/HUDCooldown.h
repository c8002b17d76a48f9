#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class ClipPlayer;
class Image;
class PlayerCooldown;
class ReplicateImage;
enum class ItemSubType;

// Shows the charges of one of the walker's weapons, or of its shield. It flashes when they are all back.
class HUDCooldown : public Component {
public:
    static void Describe(Fields<HUDCooldown>& f);

    virtual void Init(PlayerCooldown* cooldown);
    virtual void Process(PlayerCooldown* cooldown);  // none: the walker lacks the weapon

    void Reset();  // for the next mission

    void SetBarFill(float fraction);
    void SetColor(bool empty);
    void TriggerFlash() { m_flash = 1; }
    void TriggerHighlight(float seconds);
    void ToggleOutOfAmmoPanel(bool shown);

    std::string m_WeaponSubType;  // the ItemSubType that it stands for, in lower case

protected:
    void FlashOnBecomingFull(const PlayerCooldown& cooldown);
    void HideAmmoHint();

private:
    void StopHighlight();

    std::vector<Ref<Image>> m_RecolourableImages;
    Ref<Image> m_BarFill;  // one of those
    Ref<SceneObject> m_BounceRoot;
    Ref<SceneObject> m_OutOfAmmoPanel;
    Ref<ClipPlayer> m_highlightAnim;
    float m_fillMin = 0, m_fillMax = 1;
    Color m_EmptyColor, m_AvailableColor;

    const PlayerCooldown* m_playerCooldown = nullptr;  // only ever compared
    bool m_prevFullyLoaded = true;
    float m_flash = 0;
    float m_highlightDuration = 0;  // seconds left
};

// The next shell's reload, and a dot for each shell.
class HUDCooldownCannon final : public HUDCooldown {
public:
    static void Describe(Fields<HUDCooldownCannon>& f);
    void Process(PlayerCooldown* cooldown) override;

private:
    Ref<ReplicateImage> m_ammoDots;
    int m_capacity = -1;
    int m_loaded = 0;
};

// The whole salvo's reload, with a sound when it is ready.
class HUDCooldownCarapace final : public HUDCooldown {
public:
    static void Describe(Fields<HUDCooldownCarapace>& f);
    void Init(PlayerCooldown* cooldown) override;
    void Process(PlayerCooldown* cooldown) override;
};

// What the gun can still fire before it overheats.
class HUDCooldownBrennet final : public HUDCooldown {
public:
    static void Describe(Fields<HUDCooldownBrennet>& f);
    void Process(PlayerCooldown* cooldown) override;
};

class HUDShieldCharge final : public Component {
public:
    static void Describe(Fields<HUDShieldCharge>& f);
    void SetState(float fill);

private:
    Ref<Image> m_fill;
};

// One cell for each charge of the shield.
class HUDCooldownShield final : public HUDCooldown {
public:
    static void Describe(Fields<HUDCooldownShield>& f);
    void Process(PlayerCooldown* cooldown) override;

private:
    std::vector<Ref<HUDShieldCharge>> m_charges;
};

// Its children are the displays of one weapon slot, the usual weapon's first.
class HUDCooldownSet final : public Component {
public:
    static void Describe(Fields<HUDCooldownSet>& f);

    HUDCooldown* SelectWeapon(ItemSubType subType);  // shows only that one's display; none for an empty slot
    void ToggleCooldownSet(bool shown);
};
