/*
 * Looks up an effect by name, places it on the figure and returns it to the pool when it is done.
 * Spawn resolves the name with FindByID, takes a copy from the pool and notes it in
 * m_ActiveEffects. OnFrame goes through that list for finished ones, and CleanUp empties it early.
 */
#include "game/combat/effects/CharacterEffects.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/combat/effects/CharacterEffect.h"
#include "game/combat/effects/Effects.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

namespace character_effects {
namespace {

Quat BaseRotation(CharacterEffectOrientation orientation) {
    // The rows are in the order of CharacterEffectOrientation, which serves as the index, so the
    // two must change together.
    constexpr Vec3 kDegrees[] = {{0, 0, -90}, {0, 0, 0}, {-90, 0, 0}, {0, 0, 90}, {0, 0, 180}, {90, 0, 0}};
    return Math::FromEuler(kDegrees[static_cast<int>(orientation)]);
}

}  // namespace
}  // namespace character_effects

void CharacterEffectListEntry::Describe(Fields<CharacterEffectListEntry>& f) {
    FIELD(ID);
    FIELD(Template);
    FIELD(AttachPoint);
    FIELD(AttachPos);
    FIELD(AttachRot);
    FIELD(Orient);
    FIELD(WorldSpace);
    FIELD(SwapIDForPowerFist);
}

void CharacterEffects::Describe(Fields<CharacterEffects>& f) {
    f.Base<Component>();
    FIELD(Effects);
    OPERATION(Spawn);
}

const CharacterEffectListEntry* CharacterEffects::FindByID(std::string_view id) const {
    const Player* walker = Game::GetWalker();
    // A chain of swaps that does not repeat visits each entry at most once, so as many lookups as
    // entries are enough. Two entries that name each other end the loop after two and give null.
    for (size_t swaps = 0; swaps < Effects.size(); ++swaps) {  // more would be going round in a circle
        const auto entry = std::ranges::find(Effects, id, &CharacterEffectListEntry::ID);
        if (entry == Effects.end()) return nullptr;
        if (entry->SwapIDForPowerFist.empty() || !walker || !walker->HasPowerFist()) return &*entry;
        id = entry->SwapIDForPowerFist;
    }
    return nullptr;
}

void CharacterEffects::Spawn(std::string_view id) {
    const CharacterEffectListEntry* entry = FindByID(id);
    if (!entry || !entry->Template) return;
    SceneObject& anchor = entry->AttachPoint ? *entry->AttachPoint : Object();
    // The entry's own rotation applies first and the orientation after it, both within the
    // anchor's frame. In the call below, `::` picks the global Effects, which the member list of
    // that name would hide.
    const Quat turn = character_effects::BaseRotation(entry->Orient) * entry->AttachRot;

    // It starts as it is taken, and its debris flies from where it then is.
    SceneObject& effect =
        *::Effects::Spawn(entry->Template, anchor.PointToWorld(entry->AttachPos), anchor.Rotation() * turn);
    // An effect that is not in world space becomes a child of the anchor and moves with it. Its
    // place is set again after that, now relative to the new parent.
    if (!entry->WorldSpace) {
        effect.SetParent(&anchor, Keep::LocalPlace);
        effect.SetLocalPosition(entry->AttachPos);
        effect.SetLocalRotation(turn);
    }
    // An object without a CharacterEffect is not noted, so neither OnFrame nor CleanUp will return
    // it to the pool.
    if (auto* running = effect.Get<CharacterEffect>()) m_ActiveEffects.emplace_back(running);
}

void CharacterEffects::OnFrame(float /*dt*/) {
    // Going backwards keeps the indices still to be visited right when an entry is erased.
    for (size_t i = m_ActiveEffects.size(); i-- > 0;) {
        const CharacterEffect* effect = m_ActiveEffects[i];
        // An entry whose effect no longer exists is dropped without a return to the pool. A plain
        // CharacterEffect is finished from the start, so it goes back the next time this runs.
        if (effect && !effect->IsFinished()) continue;
        m_ActiveEffects.erase(m_ActiveEffects.begin() + i);
        if (effect) ZRPoolManager::ReturnToPool(effect->Object());
    }
}

void CharacterEffects::CleanUp() {
    for (; !m_ActiveEffects.empty(); m_ActiveEffects.pop_back())
        if (m_ActiveEffects.back()) ZRPoolManager::ReturnToPool(m_ActiveEffects.back()->Object());
}
