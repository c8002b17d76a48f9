#include "game/player/PlayerCooldown.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/presentation/audio/ZRAudio.h"

namespace player_cooldown {
constexpr float kShortestStep = 0.001f;  // seconds; an item may have a reload time of 0
}

void PlayerCooldown::Init(int iMaxCharges, float fCooldownTime, int iChargeIncr, float primaryThreshold,
                          float secondaryThreshold) {
    m_iMaxCharges = m_iCurrentCharges = std::max(iMaxCharges, 0);
    m_iChargeIncrement = iChargeIncr;
    m_fTimer = 0;
    m_isRecharging = false;
    m_fPrimaryThreshold = primaryThreshold;
    m_fSecondaryThreshold = secondaryThreshold;
    SetCooldownTime(fCooldownTime);
}

void PlayerCooldown::SetRechargeAudio(std::string soundID, SceneObject& parent) {
    m_RechargeAudio = std::move(soundID);
    m_Parent = &parent;
}

void PlayerCooldown::SetCooldownTime(float newTime) { m_fRate = 1 / std::max(newTime, player_cooldown::kShortestStep); }

void PlayerCooldown::Process(float fTimeStep, bool isRecharging, bool isOverheated) {
    if (isRecharging && !IsFull()) Recharge(fTimeStep);
    m_isRecharging = isRecharging;
    m_isOverheated = isOverheated;
}

void PlayerCooldown::Recharge(float fTimeStep) {
    if (m_fTimer <= 0) {
        m_fTimer = 1;
        return;
    }
    // What is left of the frame goes to the next step: a gun's steps are about as short as frames, and it would cool
    // more slowly on a slower machine.
    m_fTimer -= m_fRate * fTimeStep;
    while (m_fTimer <= 0) {
        m_iCurrentCharges = std::min(m_iCurrentCharges + m_iChargeIncrement, m_iMaxCharges);
        m_fTimer = IsFull() ? 1 : m_fTimer + 1;
        if (m_Parent && !m_RechargeAudio.empty()) ZRAudio::Play(m_RechargeAudio, m_Parent->Position());
    }
    if (IsFull() && Callback) Callback();
}

void PlayerCooldown::ConsumeCharges(int iCount) { m_iCurrentCharges = std::max(m_iCurrentCharges - iCount, 0); }

void PlayerCooldown::SetAtLeastOneCharge() { m_iCurrentCharges = std::max(m_iCurrentCharges, 1); }
