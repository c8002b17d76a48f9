#pragma once

#include <string_view>

#include "engine/scene/Component.h"

class ClipPlayer;

// One crate of the supply-drop hangar, behind the two doors of its bay. Left and right are for the camera's move.
class SupplyDropCrate final : public Component {
public:
    enum class EState { None, Opening, Closing, Opened, Closed, Selecting };

    static void Describe(Fields<SupplyDropCrate>& f);

    void OpenDoorLeft();
    void OpenDoorRight();
    void CloseDoorLeft();
    void CloseDoorRight();
    void OpenCrate();   // its lid
    void CloseCrate();  // and its doors, at once: for when nobody sees it
    EState GetState() const { return m_state; }

    void OnFrame(float dt) override;

private:
    void Enter(EState state, std::string_view upperClip, std::string_view lowerClip);
    bool IsUpperDoorPlaying(std::string_view leftClip, std::string_view rightClip) const;

    Ref<ClipPlayer> m_doorUpper;
    Ref<ClipPlayer> m_doorLower;
    Ref<ClipPlayer> m_crate;
    Ref<ClipPlayer> m_glow;

    EState m_state = EState::Closed;
};
