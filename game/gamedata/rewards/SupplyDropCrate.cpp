#include "game/gamedata/rewards/SupplyDropCrate.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"

namespace {

constexpr std::string_view kUpperOpensLeft = "B_Door_Upper_Move_Left";
constexpr std::string_view kUpperOpensRight = "B_Door_Upper_Move_Right";
constexpr std::string_view kUpperClosesLeft = "A_Door_Upper_Move_Left";
constexpr std::string_view kUpperClosesRight = "A_Door_Upper_Move_Right";

}  // namespace

void SupplyDropCrate::Describe(Fields<SupplyDropCrate>& f) {
    f.Base<Component>();
    FIELD(m_doorUpper);
    FIELD(m_doorLower);
    FIELD(m_crate);
    FIELD(m_glow);
}

void SupplyDropCrate::OpenDoorLeft() { Enter(EState::Opening, kUpperOpensLeft, "B_Door_Lower_Move_Left"); }
void SupplyDropCrate::OpenDoorRight() { Enter(EState::Opening, kUpperOpensRight, "B_Door_Lower_Move_Right"); }
void SupplyDropCrate::CloseDoorLeft() { Enter(EState::Closing, kUpperClosesLeft, "A_Door_Lower_Move_Left"); }
void SupplyDropCrate::CloseDoorRight() { Enter(EState::Closing, kUpperClosesRight, "A_Door_Lower_Move_Right"); }

void SupplyDropCrate::OpenCrate() {
    Enter(EState::Selecting, "Door_Upper_Select", "Door_Lower_Select");
    if (m_crate) m_crate->Play("UberCrate_Select_Drop_Open");
    if (m_glow) m_glow->Play("Uber_Loot_Crate_Glow_Opening");
}

void SupplyDropCrate::CloseCrate() {
    CloseDoorLeft();
    if (m_crate) m_crate->Play("UberCrate_Select_Drop_Close");
    constexpr float kLongEnough = 10;  // seconds
    for (ClipPlayer* part : {m_doorUpper.Get(), m_doorLower.Get(), m_crate.Get()})
        if (part) part->Advance(kLongEnough);
}

void SupplyDropCrate::OnFrame(float) {
    switch (m_state) {
    case EState::Opening:
        if (!IsUpperDoorPlaying(kUpperOpensLeft, kUpperOpensRight)) m_state = EState::Opened;
        break;
    case EState::Closing:
        if (!IsUpperDoorPlaying(kUpperClosesLeft, kUpperClosesRight)) m_state = EState::Closed;
        break;
    case EState::None:
    case EState::Opened:
    case EState::Closed:
    case EState::Selecting: break;
    }
}

void SupplyDropCrate::Enter(EState state, std::string_view upperClip, std::string_view lowerClip) {
    m_state = state;
    if (m_doorUpper) m_doorUpper->Play(upperClip);
    if (m_doorLower) m_doorLower->Play(lowerClip);
}

bool SupplyDropCrate::IsUpperDoorPlaying(std::string_view leftClip, std::string_view rightClip) const {
    return m_doorUpper && (m_doorUpper->IsPlaying(leftClip) || m_doorUpper->IsPlaying(rightClip));
}
