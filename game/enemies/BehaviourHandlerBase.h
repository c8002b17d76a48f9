#pragma once

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"

class Animator;
class AttackableObject;
class WaypointCommand;

// The weapon slot that an attack handler answers to.
enum class EBHWeaponType { Primary, Secondary, Tertiary, Quaternary };
ENUM_NAMES(EBHWeaponType, Primary, Secondary, Tertiary, Quaternary);

// What a handler forgets when its unit goes back to the pool. Each handler class has such a struct as a base, and
// assigns it anew in UnInit.
struct HandlerLife {
    bool m_bPaused = false;
    bool m_bIndefinitePause = false;  // lasts until something clears this flag
    float m_fPauseDuration = 1;       // seconds left
};

// One side of a unit's behaviour: moving, firing one weapon, unloading. It sits on the unit's own object, hears every
// command that the unit gets, and picks out those that it understands. Overrides call their base's operation first.
class BehaviourHandlerBase : public Component, public HandlerLife {
public:
    static void Describe(Fields<BehaviourHandlerBase>& f);
    static const ZRModuleLog& GetLog() { return s_Log; }

    virtual bool IsPaused() const { return m_bPaused; }
    virtual void Init();    // at the start of each life; an enemy knight calls it again after its spawn
    virtual void UnInit();  // the unit goes back to its pool
    void OnFrame(float dt) override;
    virtual void OnComingOutOfPause() {}
    virtual void ProcessCommand(const WaypointCommand& command);
    virtual void ProcessDefaultCommand() {}

protected:
    void HandleWaypointCommand_Pause(const WaypointCommand& command);  // its number is seconds; 0 is without end
    void PlaySound(const std::string& audioID) const;                  // at the unit

    Ref<AttackableObject> m_Attackable;
    Ref<Animator> m_Animator;  // may be missing

private:
    static inline const ZRModuleLog s_Log{"BehaviourHandler"};
};
