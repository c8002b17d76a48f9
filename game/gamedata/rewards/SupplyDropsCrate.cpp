#include "game/gamedata/rewards/SupplyDropsCrate.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/tweeners/ZRBaseTweener.h"

namespace {

constexpr std::string_view kClothSinksClip = "Crate_Cloth_Anim";

}  // namespace

void SupplyDropsCrate::Describe(Fields<SupplyDropsCrate>& f) {
    f.Base<Component>();
    FIELD(m_id);
    FIELD(m_positionTweener);
    FIELD(m_clothAnim);
    OPERATION(Reset);
    OPERATION(DropIt);
    OPERATION(PlayClothAnimation);
}

void SupplyDropsCrate::Reset() {
    if (m_positionTweener) m_positionTweener->StopTweening();
    SetClothIdle();
}

void SupplyDropsCrate::DropIt() {
    if (m_positionTweener) m_positionTweener->StartTweening();
}

bool SupplyDropsCrate::IsDropped() const { return !m_positionTweener || !m_positionTweener->IsTweening(); }

void SupplyDropsCrate::SetClothIdle() {
    if (m_clothAnim) m_clothAnim->Play("Crate_Cloth_Anim_Idle");
}

void SupplyDropsCrate::PlayClothAnimation() {
    if (m_clothAnim) m_clothAnim->Play(kClothSinksClip);
}

bool SupplyDropsCrate::IsPlayingClothAnimation() const {
    return m_clothAnim && m_clothAnim->IsPlaying(kClothSinksClip);
}
