#pragma once
// clang-format off
#if __has_include("game/hud/HUD.h") && __has_include("game/hud/tutorials/TutorialScreenManager.h")
#include "game/hud/HUD.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/HUDLockedTarget.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#else
#include <memory>
#include "engine/scene/Component.h"
#include "engine/math/Math.h"
#include "game/ui/tutorial/ZRTutorial.h"
#include "game/shell/dialogs/TutorialBackgroundWithHole.h"
struct AttackInfo; class AttackableObject; class AttackableObjectReference;
class HUDThreatIndicator: public Referable { public: bool IsMelee() const {return false;} static void OnAttackReachedPlayerShield(int){} };
class HUDLockedTarget: public Referable { public: void Init(std::shared_ptr<AttackableObjectReference>){} void Pulse(int){} void Release(){} };
class HUDFuryMeter: public Referable { public: void ApplyDamageTakeFury(float){} float GetFuryPercentage() const {return 0;} void SetKnightName(std::string_view){} void SetFuryMeterGainMultiplier(float){} };
class HUD { public:
 enum class ECrosshairType { MachineGun, BattleCannon, LockOn, GatlingCannon };
 struct CrosshairState { ECrosshairType type{}; bool active=false; Vec2 screenPos; float colorLerp=0, overheatFactor=0, zoomTimer=-1; };
 static HUD* GetInstance(){return nullptr;} bool IsTouchOverHUDButton(Vec2) const {return false;} HUDLockedTarget* AllocLockedTargetIndicator(){return nullptr;}
 HUDThreatIndicator* CheckForShieldBlockTaps(Vec2){return nullptr;} void SetCrosshairState(const CrosshairState&){} void DespawnAllCrosshairs(){} void ToggleShieldAmmoHint(bool){} void SetMeleeMode(bool){}
 HUDFuryMeter* GetPlayerFuryMeter() const {return nullptr;} HUDFuryMeter* GetOpponentFuryMeter() const {return nullptr;} void TriggerHitFlash(const AttackInfo*){} void OnGameOver(){} };
enum class TutorialScreen { DefaultWeapon, CannonWeapon, CarapaceWeapon };
class TutorialScreenManager { public: static TutorialScreenManager& GetInstance(){static TutorialScreenManager m; return m;}
 void HideTutorialScreen(TutorialScreen){} void RestartTutorialScreen(TutorialScreen,float){} bool TutorialDefaultWeaponScrnActive(){return false;} bool TutorialCannonWeaponScrnActive(){return false;} bool TutorialCarapaceWeaponScrnActive(){return false;}
 void OnDefaultTutorialSecondStageStarted(){} void OnCannonTutorialSecondStageStarted(){} void OnCannonTutorialFirstStageStarted(){} void SetCrosshairPosition(Vec2){} void SetCrosshairColor(bool){} bool CheckInputIsInsideFocusCircle(Vec2, ETutorialBackgroundHoleScale){return true;} };
#endif
#if __has_include("game/hud/tutorials/AS_BaseTutorial.h")
#include "game/hud/tutorials/AS_BaseTutorial.h"
#else
#include "game/ui/tutorial/ZRTutorial.h"
class AS_BaseTutorial: public ZRTutorial { public: Ref<::AttackableObject> AttackableObject; };
#endif

