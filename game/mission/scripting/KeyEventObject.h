#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/mission/scripting/KeyEventResponder.h"

// A piece of scenery that reacts to key events: each subscription names one of its handlers.
class KeyEventObject : public Component {
public:
    static void Describe(Fields<KeyEventObject>& f);

    void KillUnit(const std::string& data);  // "unit ID,number of the AttackSource[,seconds of delay]"
    void SwitchOff();
    void PlayAnim();
    void PlayAnimReversed();
    void EnableAttackable() { SetAttackable(true); }
    void DisableAttackable() { SetAttackable(false); }
    void TriggerDestroy();
    void StartDefaultBehaviour() {}

    void OnFirstFrame() override;

    KeyEventResponder m_KeyEventResponder;

protected:
    std::string m_sRefID;

private:
    bool ReadListener(std::string_view text);
    void SetAttackable(bool enabled);
    Routine KillLater(std::string unitID, int source, float delay);
};

// Hands the commands of its subscriptions to the unit on its object.
class KeyEventAttackableObject final : public KeyEventObject {
public:
    static void Describe(Fields<KeyEventAttackableObject>& f);

    void OnFirstFrame() override;
};
