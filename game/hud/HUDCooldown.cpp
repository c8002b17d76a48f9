/*
 * Drives the on-screen displays of the walker's weapon and shield charges. A display is handed its
 * cooldown through Process, whose base part notices a change of cooldown, starts afresh and fades
 * the flash and the highlight; the override then works out fill and colour, or cells, from the
 * charges and the timer. The flash level is shared: it is raised when the charges become full and
 * read when colours are set, so the order within an override matters. HUDCooldownSet decides which
 * of its child displays is visible for a weapon, and resets them all when it does so.
 */
#include "game/hud/HUDCooldown.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Image.h"
#include "engine/core/LetterCase.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/items/ItemEnums.h"
#include "game/player/PlayerCooldown.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/ReplicateImage.h"

namespace hud_cooldown {
namespace {

constexpr float k_BarFillAlphaScale = 0.65f;
constexpr float k_fBounceScale = 0.2f;
constexpr float kFlashFadeRate = 2.5f;  // share of a flash, per second

// The timer counts down to the next charge, so a value of 0.25 means that 0.75 of the reload is
// done.
float NextChargeShare(const PlayerCooldown& cooldown) { return 1 - cooldown.GetTimerValue(); }

// Counts the charge under way as a part of the whole: 2 of 4 charges with the timer at 0.5 give (2
// + 0.5) / 4 = 0.625. The lower limit of 1 keeps a capacity of 0 from dividing by zero.
float ChargedShare(const PlayerCooldown& cooldown) {
    return (cooldown.GetNumCharges() + NextChargeShare(cooldown)) / std::max(cooldown.GetMaxCharges(), 1);
}

}  // namespace
}  // namespace hud_cooldown

void HUDCooldown::Describe(Fields<HUDCooldown>& f) {
    f.Base<Component>();
    FIELD(m_WeaponSubType);
    FIELD(m_RecolourableImages).Required();
    FIELD(m_BarFill);
    FIELD(m_BounceRoot);
    FIELD(m_OutOfAmmoPanel);
    FIELD(m_highlightAnim);
    FIELD(m_fillMin);
    FIELD(m_fillMax);
    FIELD(m_EmptyColor);
    FIELD(m_AvailableColor);
}

void HUDCooldown::Init(PlayerCooldown* cooldown) {
    m_playerCooldown = cooldown;
    // Taken as full already, so that a weapon which starts with all its charges doesn't flash on
    // its first frame.
    m_prevFullyLoaded = true;
    m_flash = 0;
}

void HUDCooldown::Reset() {
    Init(nullptr);  // the next walker's charges may come to lie at the same address
    HideAmmoHint();
}

void HUDCooldown::HideAmmoHint() {
    StopHighlight();
    ToggleOutOfAmmoPanel(false);
}

void HUDCooldown::Process(PlayerCooldown* cooldown) {
    // Init is virtual, so an override's set-up runs here too, before the rest of its Process.
    if (cooldown != m_playerCooldown) Init(cooldown);
    m_flash = std::max(m_flash - hud_cooldown::kFlashFadeRate * Time::Delta(), 0.f);
    // Only a positive duration counts down. A highlight triggered with 0 seconds therefore stays
    // until HideAmmoHint stops it.
    if (m_highlightDuration > 0 && (m_highlightDuration -= Time::Delta()) <= 0) StopHighlight();
}

void HUDCooldown::FlashOnBecomingFull(const PlayerCooldown& cooldown) {
    if (cooldown.IsFull() && !m_prevFullyLoaded) TriggerFlash();
    m_prevFullyLoaded = cooldown.IsFull();
}

void HUDCooldown::SetBarFill(float fraction) {
    // The fill range fits the share to the artwork: with limits of 0.2 and 0.8, a share of 0.25
    // gives 0.35.
    if (m_BarFill) m_BarFill->SetFillAmount(Math::Lerp(m_fillMin, m_fillMax, fraction));
}

void HUDCooldown::SetColor(bool empty) {
    using namespace hud_cooldown;
    // A fresh flash is pure white and gives way to the state's colour over 0.4 seconds, at 2.5 per
    // second.
    const Color color = Math::Lerp(empty ? m_EmptyColor : m_AvailableColor, Color::White(), m_flash);
    for (Image* image : m_RecolourableImages)
        image->SetColor(image == m_BarFill ? color.WithAlpha(color.a * k_BarFillAlphaScale) : color);
    // The sine is 0 at both ends of the flash, so the bounce starts and ends at scale 1. It peaks
    // at 1.2 when the flash is at 0.5, which is 0.2 seconds after the trigger.
    const Vec3 scale(1 + k_fBounceScale * std::sin(Math::kPi * m_flash));
    if (m_BounceRoot && scale != m_BounceRoot->LocalScale()) m_BounceRoot->SetLocalScale(scale);
}

void HUDCooldown::TriggerHighlight(float seconds) {
    if (!m_highlightAnim) return;
    m_highlightDuration = seconds;
    // StopHighlight leaves the object inactive, so it has to be woken before the clip plays.
    m_highlightAnim->Object().SetActive(true);
    m_highlightAnim->Play();
}

void HUDCooldown::StopHighlight() {
    m_highlightDuration = 0;
    if (!m_highlightAnim) return;
    m_highlightAnim->Stop();
    m_highlightAnim->Object().SetActive(false);
}

void HUDCooldown::ToggleOutOfAmmoPanel(bool shown) {
    if (m_OutOfAmmoPanel) m_OutOfAmmoPanel->SetActive(shown);
}

void HUDCooldownCannon::Describe(Fields<HUDCooldownCannon>& f) {
    f.Base<HUDCooldown>();
    FIELD(m_ammoDots).Required();
}

void HUDCooldownCannon::Process(PlayerCooldown* cooldown) {
    HUDCooldown::Process(cooldown);
    if (!cooldown) return;
    // Comes before SetColor, so that the flash already shows in the frame in which the last shell
    // is loaded.
    FlashOnBecomingFull(*cooldown);
    // With every shell loaded there is no next one to follow, so the bar is held full whatever the
    // timer says.
    SetBarFill(cooldown->IsFull() ? 1 : hud_cooldown::NextChargeShare(*cooldown));
    SetColor(cooldown->GetNumCharges() == 0);
    if (cooldown->GetNumCharges() > 0) HideAmmoHint();
    // The dots are touched only when a number changes. The capacity starts at -1, so the first
    // cooldown gets past this check.
    if (m_capacity == cooldown->GetMaxCharges() && m_loaded == cooldown->GetNumCharges()) return;
    m_capacity = cooldown->GetMaxCharges();
    m_loaded = cooldown->GetNumCharges();
    m_ammoDots->SetNumCopies(m_capacity);
    m_ammoDots->SetLitCount(m_loaded);
    m_ammoDots->Object().SetActive(m_capacity > 1);
}

void HUDCooldownCarapace::Describe(Fields<HUDCooldownCarapace>& f) { f.Base<HUDCooldown>(); }

void HUDCooldownCarapace::Init(PlayerCooldown* cooldown) {
    HUDCooldown::Init(cooldown);
    if (!cooldown) return;
    // The callback is stored in the cooldown and may run after the display has gone, hence the Ref
    // that is tested first.
    cooldown->Callback = [cooldown, display = Ref<SceneObject>(&Object())] {
        if (display && cooldown->IsFull()) ZRAudio::Play("Player_CarapaceReady", display->Position());
    };
}

void HUDCooldownCarapace::Process(PlayerCooldown* cooldown) {
    HUDCooldown::Process(cooldown);
    if (!cooldown) return;
    FlashOnBecomingFull(*cooldown);
    SetBarFill(cooldown->IsFull() ? 1 : hud_cooldown::ChargedShare(*cooldown));
    // Shows the empty colour until the whole salvo is back, where the cannon needs just one shell.
    SetColor(!cooldown->IsFull());
    if (cooldown->IsFull()) HideAmmoHint();
}

void HUDCooldownBrennet::Describe(Fields<HUDCooldownBrennet>& f) { f.Base<HUDCooldown>(); }

void HUDCooldownBrennet::Process(PlayerCooldown* cooldown) {
    HUDCooldown::Process(cooldown);
    if (!cooldown) return;
    FlashOnBecomingFull(*cooldown);
    SetBarFill(hud_cooldown::ChargedShare(*cooldown));
    SetColor(cooldown->IsOverheated());
}

void HUDShieldCharge::Describe(Fields<HUDShieldCharge>& f) {
    f.Base<Component>();
    FIELD(m_fill).Required();
}

void HUDShieldCharge::SetState(float fill) { m_fill->SetFillAmount(fill); }

void HUDCooldownShield::Describe(Fields<HUDCooldownShield>& f) {
    f.Base<HUDCooldown>();
    FIELD(m_charges).Required();
}

void HUDCooldownShield::Process(PlayerCooldown* cooldown) {
    HUDCooldown::Process(cooldown);
    if (!cooldown) return;
    const int charges = cooldown->GetNumCharges();
    for (int i = 0; i < std::ssize(m_charges); ++i) {
        m_charges[i]->Object().SetActive(i < cooldown->GetMaxCharges());
        // Cells below the count are full, the one at the count shows the reload and those above
        // are empty. With 2 charges and the timer at 0.25, the cells read 1, 1, 0.75, 0.
        m_charges[i]->SetState(i < charges ? 1 : i > charges ? 0 : hud_cooldown::NextChargeShare(*cooldown));
    }
}

void HUDCooldownSet::Describe(Fields<HUDCooldownSet>& f) { f.Base<Component>(); }

// The first child with a display is the fallback for a weapon that has none of its own; a later
// child whose name matches replaces it. All are reset and hidden on the way, so the chosen one
// must be activated after the loop.
HUDCooldown* HUDCooldownSet::SelectWeapon(ItemSubType subType) {
    const std::string name = LowerCase(EnumName(subType));
    HUDCooldown* chosen = nullptr;
    for (SceneObject* child : Object().Children()) {
        HUDCooldown* display = child->Get<HUDCooldown>();
        if (!display) continue;
        display->Reset();
        child->SetActive(false);
        if (!chosen || display->m_WeaponSubType == name) chosen = display;
    }
    ToggleCooldownSet(subType != ItemSubType::None);
    if (subType == ItemSubType::None || !chosen) return nullptr;
    chosen->Object().SetActive(true);
    return chosen;
}

void HUDCooldownSet::ToggleCooldownSet(bool shown) { Object().SetActive(shown); }
