#pragma once

#include <functional>
#include <string>

#include "engine/core/Ref.h"

class SceneObject;

// The charges of a weapon or the shield, which come back one step at a time. Its owner calls Process in every frame.
class PlayerCooldown {
public:
    // Full. `fCooldownTime` is the seconds of one step; the thresholds are shares of the capacity, for display.
    void Init(int iMaxCharges, float fCooldownTime, int iChargeIncr = 1, float primaryThreshold = 0,
              float secondaryThreshold = 0);
    void SetRechargeAudio(std::string soundID, SceneObject& parent);  // heard there after every step
    void SetCooldownTime(float newTime);
    void Process(float fTimeStep, bool isRecharging, bool isOverheated);

    void ConsumeCharge() { ConsumeCharges(1); }
    void ConsumeCharges(int iCount);
    void SetAtLeastOneCharge();
    void BeginStepAnew() { m_fTimer = 1; }

    int GetNumCharges() const { return m_iCurrentCharges; }
    int GetMaxCharges() const { return m_iMaxCharges; }
    bool IsFull() const { return m_iCurrentCharges >= m_iMaxCharges; }
    // The step under way, from 1 down to 0. The first begins late, and for a burst only when that is over.
    float GetTimerValue() const { return m_fTimer <= 0 && !IsFull() ? 1 : m_fTimer; }
    bool IsRecharging() const { return m_isRecharging; }
    bool IsOverheated() const { return m_isOverheated; }
    float PrimaryThreshold() const { return m_fPrimaryThreshold; }
    float SecondaryThreshold() const { return m_fSecondaryThreshold; }

    std::function<void()> Callback;  // when the last charge has come back

private:
    void Recharge(float fTimeStep);

    int m_iMaxCharges = 0;
    int m_iCurrentCharges = 0;
    int m_iChargeIncrement = 1;
    float m_fRate = 1;  // steps per second
    float m_fTimer = 0;
    bool m_isRecharging = false;
    bool m_isOverheated = false;
    float m_fPrimaryThreshold = 0;
    float m_fSecondaryThreshold = 0;
    std::string m_RechargeAudio;
    Ref<SceneObject> m_Parent;
};
