#pragma once

#if __has_include("game/hud/HUD.h")
#include "game/hud/HUD.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/HUDThreatIndicator.h"
#else
#include "engine/scene/Component.h"
#define NOTHING(name)     \
    template <class... A> \
    void name(A&&...) const {}
class HUDThreatIndicator : public Component {
public:
    NOTHING(OnMeleeIndicatorStart) NOTHING(UpdateState) NOTHING(OnThreatEnded) NOTHING(OnThreatEliminated)
};
class HUDFuryMeter : public Component {
public:
    NOTHING(ApplyDamageTakeFury) float GetFuryPercentage() const { return 0; }
};
struct HUDCombatText {
    enum class Style { Melee };
};
class HUD {
public:
    static HUD* GetInstance() { return nullptr; }
    HUDThreatIndicator* AllocMeleeIndicator() { return nullptr; }
    HUDFuryMeter* GetOpponentFuryMeter() const { return nullptr; }
    NOTHING(StopMeleeWarningHUDAnim)
    NOTHING(StartMeleeWarningHUDAnim)
    NOTHING(TriggerMeleeWeaponsDisabledText) NOTHING(InitMeleeTimingIndicator) NOTHING(UpdateMeleeTimingIndicator)
        NOTHING(SetMeleeTimingIndicatorResult) NOTHING(TriggerHitFlash) NOTHING(SpawnCombatText)
};
#endif
