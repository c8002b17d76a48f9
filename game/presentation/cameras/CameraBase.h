#pragma once

#include <string>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class CameraManager;

// Where a virtual camera would put the real one.
struct CameraState {
    Quat qOrient;
    Vec3 vPos;
    float fFoV = 90;  // degrees from bottom to top
    float fRoll = 0;  // degrees; already a part of qOrient

    static CameraState LookingAt(Vec3 from, Vec3 target, float fov) {
        return {Math::LookRotation(target - from), from, fov};
    }
    // Along a smooth step: `share` 0 leaves it as it is, 1 makes it `other`.
    void MixIn(const CameraState& other, float share);
};

// One of a mission's named virtual cameras. It proposes a view in every frame; the CameraManager mixes them by weight.
class CameraBase : public Component {
public:
    static void Describe(Fields<CameraBase>& f);

    virtual void Process(float /*fTimeStep*/) {}
    // False for one whose turn ends by itself: a shot that cut back to it would stay there for good.
    virtual bool CanBeReturnedTo() const { return true; }
    const CameraState& GetState() const { return m_CurrentState; }

    void SetActive(bool bActive, float fBlendTime);  // 0 seconds or less is a cut
    bool IsActive() const { return m_bActive; }
    // Holds in the first Process after its activation, in which a camera snaps rather than eases.
    bool IsJustActivated() const { return m_bActive && !m_bWasActive; }

    void UpdateBlendWeight(float fTimeStep);
    float GetBlendWeight() const { return m_fBlendWeight; }
    void SetBlendWeight(float fWeight) { m_fBlendWeight = fWeight; }

    std::string m_CameraName;

protected:
    CameraState m_CurrentState;
    Ref<CameraManager> m_Mgr;  // the one that lists it, and so the one that calls Process
    bool m_bWasActive = false;

private:
    friend class CameraManager;

    bool m_bActive = false;
    float m_fBlendSpeed = 1;  // weight per second
    float m_fBlendWeight = 1;
};

// The level direction from one point to another; zero when one is above the other.
inline Vec3 HorizontalDirection(Vec3 from, Vec3 to) { return Math::Normalized(Math::Horizontal(to - from)); }
