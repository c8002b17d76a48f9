/*
 * Supplies the general building blocks of tutorials: checks that succeed or fail, switches for
 * input, time and dialogs, and waits. Checks and switches mostly finish in Begin, while the waits
 * decide in Update. Steps hand things on indirectly: show counts through the game data, and the
 * unit through the tutorial's AttackableObject, so the step that finds it must come before those
 * that ask for it. Weapons, shield and time scale belong to the mission and not to the step, so a
 * change outlasts Begin until Hide or another step reverses it.
 */
#include "game/hud/tutorials/BaseTutorialSteps.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scenes.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDPause.h"
#include "game/hud/TutorialHUD.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/ui/input/ZRMouse.h"

namespace {

// The three weapon lessons are not here: they have screens of their own, and never run as tutorials.
constexpr std::pair<std::string_view, int GameDataTutorials::*> kCountedTutorials[] = {
    {"MeleeTutorial_MeleeBarInteraction", &GameDataTutorials::MeleeTutorial_MeleeBarInteractionHintShowCount},
    {"MeleeTutorial_FD01", &GameDataTutorials::MeleeTutorial_BaseHitShowCount},
    {"MeleeTutorial_RS01A", &GameDataTutorials::MeleeTutorial_SecondBaseHitShowCount},
    {"MeleeTutorial_EnemyInitiated", &GameDataTutorials::MeleeTutorial_EnemyInitiatedShowCount},
    {"GatlingCanonTutorial", &GameDataTutorials::WeaponTutorial_GatlingCannonHintShowCount},
    {"ThermalCanonTutorial", &GameDataTutorials::WeaponTutorial_ThermalCannonHintShowCount},
    {"ScorvaGunTutorial", &GameDataTutorials::WeaponTutorial_ScorvaGunHintShowCount},
    {"RS02_ShieldBlockTutorial", &GameDataTutorials::ShieldTutorial_RS02ShowCount},
    {"ShellTutorial", &GameDataTutorials::ShellTutorial_ShowCount},
    {"MultiplayerTutorial_FirstBattle", &GameDataTutorials::MultiplayerTutorial_FirstBattleCount},
};

void SetWeapons(bool gun, bool cannon, bool carapace) {
    GameFeatures& features = GameFeatures::GetInstance();
    features.SetWeaponAvailability(SelectedWeaponType::Default, gun);
    features.SetWeaponAvailability(SelectedWeaponType::PrimaryCannon, cannon);
    features.SetWeaponAvailability(SelectedWeaponType::CarapaceWeapon, carapace);
}

// Crosshairs are put away when locking, but unlocking does not bring them back here.
void AllowWeaponsAndBlocks(HUD& hud, bool allowed) {
    SetWeapons(allowed, allowed, allowed);
    hud.ToggleAbilityToBlockWithShield(allowed);
    if (!allowed) PlayerWeaponControl::ForceHideCrosshairs();
}

}  // namespace

void BaseTutorial_CheckIfNeedToStartTutorial::Describe(Fields<BaseTutorial_CheckIfNeedToStartTutorial>& f) {
    f.Base<TutorialStep>();
    FIELD(m_tutorialName);
    FIELD(m_amountOfTimesShowTutorial);
}

void BaseTutorial_CheckIfNeedToStartTutorial::Begin() { Finish(GetShowTutorial(m_tutorialName)); }

// Each table entry points to the counter that belongs to the name. With a limit of 1, a count of 0
// gives true and a count of 1 gives false. A name that the table lacks gives false and so fails
// the step, which means that a new counted tutorial needs an entry there.
bool BaseTutorial_CheckIfNeedToStartTutorial::GetShowTutorial(std::string_view tutorialName) const {
    for (const auto& [name, counter] : kCountedTutorials)
        if (name == tutorialName) return ShowCounts().*counter < m_amountOfTimesShowTutorial;
    return false;
}

void BaseTutorial_IncrementTutorialShowCount::Describe(Fields<BaseTutorial_IncrementTutorialShowCount>& f) {
    f.Base<TutorialStep>();
    FIELD(MeleeTutorial_RS01A);
    FIELD(MeleeTutorial_Enemy_Initiated);
    FIELD(MultiplayerTutorial_FirstBattle);
    FIELD(ShellTutorial);
}

// Raises counters that GetShowTutorial compares with its limit. The flags are independent, so one
// step can count several tutorials. The save is requested after the counting, so that it can take
// in the new numbers.
void BaseTutorial_IncrementTutorialShowCount::Begin() {
    if (MeleeTutorial_RS01A) CountShowing(ShowCounts().MeleeTutorial_SecondBaseHitShowCount);
    if (MeleeTutorial_Enemy_Initiated) CountShowing(ShowCounts().MeleeTutorial_EnemyInitiatedShowCount);
    if (MultiplayerTutorial_FirstBattle) CountShowing(ShowCounts().MultiplayerTutorial_FirstBattleCount);
    if (ShellTutorial) CountShowing(ShowCounts().ShellTutorial_ShowCount);
    GameData::GetInstance().RequestSaveGame();
    OnSucceeded();
}

void BaseTutorial_IsPlayerEquipedWithItem::Describe(Fields<BaseTutorial_IsPlayerEquipedWithItem>& f) {
    f.Base<TutorialStep>();
    FIELD(m_RequiredItemSlot);
    FIELD(m_RequiredItemSubtype);
}

void BaseTutorial_IsPlayerEquipedWithItem::Begin() { Finish(IsPlayerWieldingRequiredItem()); }

bool BaseTutorial_IsPlayerEquipedWithItem::IsPlayerWieldingRequiredItem() const {
    const ItemPtr& item = GameData::GetInstance().GetActiveKnightState()->GetEquippedItem(m_RequiredItemSlot);
    // An empty slot counts as not wielding the item.
    return item && item->GetSubType() == m_RequiredItemSubtype;
}

void BaseTutorial_FindAttackableObject::Describe(Fields<BaseTutorial_FindAttackableObject>& f) {
    f.Base<TutorialStep>();
    FIELD(UnitID);
    FIELD(fTimeOut);
}

void BaseTutorial_FindAttackableObject::SetAttackableObject(AttackableObject* unit) { m_atkObj = unit; }

// The unit goes into the tutorial, where later steps look for it. Success is left to Update, which
// asks for the unit again through Unit().
void BaseTutorial_FindAttackableObject::Begin() {
    m_fTimoutTimer = 0;
    AS_BaseTutorial* tutorial = Tutorial();
    if (!tutorial) return;
    AttackableObject* unit =
        m_atkObj ? m_atkObj.Get() : UnitOf(AttackableObjectManager::GetFirstActiveObjectRefWithID(UnitID));
    if (!unit) return OnFailed();
    tutorial->AttackableObject = unit;
}

void BaseTutorial_FindAttackableObject::Update(float dt) {
    m_fTimoutTimer += dt;
    // Tested before the time-out, so a unit that is there in the very frame in which time runs out
    // still counts.
    if (Unit()) return OnSucceeded();
    if (m_fTimoutTimer >= fTimeOut) OnFailed();
}

void BaseTutorial_CheckAttackableObjectIsAlive::Describe(Fields<BaseTutorial_CheckAttackableObjectIsAlive>& f) {
    f.Base<TutorialStep>();
}

void BaseTutorial_CheckAttackableObjectIsAlive::Begin() {
    if (const AttackableObject* unit = Needed(Unit(), "a unit")) Finish(!unit->IsDead());
}

void BaseTutorial_DisableWeaponAndShieldInput::Describe(Fields<BaseTutorial_DisableWeaponAndShieldInput>& f) {
    f.Base<TutorialStep>();
}

void BaseTutorial_DisableWeaponAndShieldInput::Begin() {
    AllowWeaponsAndBlocks(Hud(), false);
    OnSucceeded();
}

void BaseTutorial_RestoreWeaponAndShieldInput::Describe(Fields<BaseTutorial_RestoreWeaponAndShieldInput>& f) {
    f.Base<TutorialStep>();
}

// The weapons come from authored data, not from a state that the disabling step remembered, so
// that data must fit what the player owns at this point of the mission. The shield is given back
// without any such condition.
void BaseTutorial_RestoreWeaponAndShieldInput::Begin() {
    const AS_BaseTutorial* tutorial = Tutorial();
    if (!tutorial) return;
    const GameFeaturesData& before = tutorial->GameFeaturesAvailableBeforeTutorial;
    SetWeapons(before.BasicWeapon, before.CannonWeapon, before.CarapaceWeapon);
    Hud().ToggleAbilityToBlockWithShield(true);
    OnSucceeded();
}

void BaseTutorial_ToggleWeaponAndShielAvailability::Describe(Fields<BaseTutorial_ToggleWeaponAndShielAvailability>& f) {
    f.Base<TutorialStep>();
    FIELD(m_available);
}

// Opening this way hands out all three weapons, whatever the player had before. Where some must
// stay locked, the restoring step is the one that tells them apart.
void BaseTutorial_ToggleWeaponAndShielAvailability::Begin() {
    AllowWeaponsAndBlocks(Hud(), m_available);
    OnSucceeded();
}

void BaseTutorial_ToggleThreatIndicatorInteraction::Describe(Fields<BaseTutorial_ToggleThreatIndicatorInteraction>& f) {
    f.Base<TutorialStep>();
    FIELD(m_enabled);
}

void BaseTutorial_ToggleThreatIndicatorInteraction::Begin() {
    Walker().SetThreatIndicatorTapEnabled(m_enabled);
    OnSucceeded();
}

void BaseTutorial_TogglePauseBtn::Describe(Fields<BaseTutorial_TogglePauseBtn>& f) {
    f.Base<TutorialStep>();
    FIELD(toggle);
}

void BaseTutorial_TogglePauseBtn::Begin() {
    // A HUD without the button is no failure, and the step still succeeds.
    if (HUDPause* button = Hud().GetPauseButton()) button->ToggleButton(toggle);
    OnSucceeded();
}

void BaseTutorial_SetTimeScale::Describe(Fields<BaseTutorial_SetTimeScale>& f) {
    f.Base<TutorialStep>();
    FIELD(m_timeScale);
}

void BaseTutorial_SetTimeScale::Begin() {
    Time::SetScale(m_timeScale);
    OnSucceeded();
}

// Goes to normal speed, whatever scale ruled before Begin.
void BaseTutorial_SetTimeScale::Hide() { Time::SetScale(1); }

void BaseTutorial_ToggleLargeCentralInfoBox::Describe(Fields<BaseTutorial_ToggleLargeCentralInfoBox>& f) {
    f.Base<TutorialStep>();
    FIELD(visible);
    FIELD(StringID);
}

void BaseTutorial_ToggleLargeCentralInfoBox::Begin() {
    Overlay().ToggleLargeCentralDialog(visible, StringID, kNoNumber);
    OnSucceeded();
}

// Closes the dialog whatever the visible flag says, so a step that opened it leaves nothing
// behind.
void BaseTutorial_ToggleLargeCentralInfoBox::Hide() { Overlay().ToggleLargeCentralDialog(false, "", kNoNumber); }

void BaseTutorial_Wait::Describe(Fields<BaseTutorial_Wait>& f) {
    f.Base<TutorialStep>();
    FIELD(fTimeToWait);
    FIELD(ignoreTimeScale);
    FIELD(failsWhenShootingIsOver);
}

void BaseTutorial_Wait::Begin() { fTimer = 0; }

void BaseTutorial_Wait::Update(float dt) {
    if (failsWhenShootingIsOver && IsShootingOver()) return OnFailed();
    // The pause test matters most for unscaled time, which runs on while the game's time is
    // stopped. At a scale of 0.5 the default 2 seconds take about 4 real ones, but 2 with
    // ignoreTimeScale. At a scale of 0 the timer moves only with ignoreTimeScale.
    if (!Game::GetInstance()->IsPaused()) fTimer += ignoreTimeScale ? Time::UnscaledDelta() : dt;
    // Strictly greater, so even a wait of 0 lasts until a frame has added some time.
    if (fTimer > fTimeToWait) OnSucceeded();
}

void BaseTutorial_WaitForTap::Describe(Fields<BaseTutorial_WaitForTap>& f) {
    f.Base<TutorialStep>();
    FIELD(m_minimumDisplayTime);
}

void BaseTutorial_WaitForTap::Update(float) {
    // An early tap is dropped, not remembered: at the default 1.2 s, a tap at 1 s does nothing and
    // the player has to tap again.
    if (ZRMouse::GetButtonDown(0) && SecondsShown() >= m_minimumDisplayTime) OnSucceeded();
}

void BaseTutorial_HighlightWithInfo::Describe(Fields<BaseTutorial_HighlightWithInfo>& f) {
    f.Base<BaseTutorial_WaitForTap>();
    FIELD(m_showCircleMask);
    FIELD(m_useEnemyToPosition);
    FIELD(m_enemyObjectName);
    FIELD(m_screenPosHighlight);
    FIELD(m_highlightSize);
    FIELD(m_uiType);
    FIELD(m_displayString);
    FIELD(m_timeout);
}

void BaseTutorial_HighlightWithInfo::Begin() {
    ToggleText(true);
    if (!m_showCircleMask) return;
    // Turns shares into pixels: the default 0.5 on a screen of 1920 by 1080 gives (960, 540). An
    // enemy's place is worked out here once, and Update does not move the hole after a unit that
    // walks on.
    Vec2 hole = m_useEnemyToPosition ? Vec2() : m_screenPosHighlight * Screen::Size();
    const SceneObject* enemy =
        m_useEnemyToPosition && !m_enemyObjectName.empty() ? Scenes::FindByName(m_enemyObjectName) : nullptr;
    if (const auto* unit = enemy ? enemy->Get<AttackableObject>() : nullptr)
        hole = OnScreen(unit->GetWorldTargetingCenterPos(0.5f));
    Overlay().ToggleBackgroundWithHole(true, hole, m_highlightSize);
}

void BaseTutorial_HighlightWithInfo::Update(float dt) {
    // Running out of time is a success too, so the tutorial goes on without a tap. As this comes
    // first, a time-out shorter than the minimum display time still holds.
    if (SecondsShown() >= m_timeout) return OnSucceeded();
    BaseTutorial_WaitForTap::Update(dt);
}

void BaseTutorial_HighlightWithInfo::End() {
    HideHole();
    ToggleText(false);
}

// The same type picks the dialog for opening and for closing, so End closes the one that Begin
// opened.
void BaseTutorial_HighlightWithInfo::ToggleText(bool shown) const {
    switch (m_uiType) {
    case UIType::Central: return Overlay().ToggleLargeCentralDialog(shown, m_displayString, kNoNumber);
    case UIType::MultilineBelowCentre:
        return Overlay().ToggleMultilineBelowCentreDialog(shown, m_displayString, kNoNumber);
    }
}

void ControlOptionsPopup::Describe(Fields<ControlOptionsPopup>& f) { f.Base<BaseTutorial_WaitForTap>(); }

// Calls the tutorial's own OnAbort instead of failing the step, so that overrides with a clean-up
// of their own, such as the melee tutorial's, get to run.
void ControlOptionsPopup::Begin() {
    if (m_parentTutorial) m_parentTutorial->OnAbort();
}

void ControlOptionsPopup::Update(float) {
    // Asks whether the button is down, where the base class waits for the press itself. A finger
    // put down at 0.5 s and still there at 0.75 s is therefore accepted without a second tap.
    if (!ZRMouse::GetButton(0) || SecondsShown() < m_minimumDisplayTime) return;
    Hide();
    OnSucceeded();
}

// Does not ask which of the popups is up, so it closes both.
void ControlOptionsPopup::Hide() {
    Overlay().TogglePencilVersusFingerPopup(false);
    Overlay().ToggleMouseVersusFingerPopup(false);
}
