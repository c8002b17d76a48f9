/*
 * Keeps a list of unit and type pairs and draws a flat, turning quad for each of them every frame.
 * The static calls reach the list through the one instance, which is set when the component is
 * created. Add lets in only types that have a material, and OnFrame relies on that when it looks
 * the definition up again.
 */
#include "game/combat/UnitHighlightManager.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

namespace {
constexpr float kHighlightTurnRate = 30;  // degrees per second
}

void UnitHighlightDef::Describe(Fields<UnitHighlightDef>& f) {
    FIELD(m_Name);
    FIELD(m_Material);
    FIELD(m_Scale);
    FIELD(m_Offset);
}

void UnitHighlightManager::Describe(Fields<UnitHighlightManager>& f) {
    f.Base<Component>();
    FIELD(m_HighlightDefs);
    FIELD(m_QuadMesh);
}

// Gives null for a type beyond the end of the list as well as for one without a material.
const UnitHighlightDef* UnitHighlightManager::FindDef(EUnitHighlightType type) const {
    const auto index = static_cast<size_t>(type);
    return index < m_HighlightDefs.size() && m_HighlightDefs[index].m_Material ? &m_HighlightDefs[index] : nullptr;
}

std::vector<UnitHighlight>::iterator UnitHighlightManager::Find(const AttackableRef& unit, EUnitHighlightType type) {
    return std::ranges::find_if(m_Highlights, [&](const UnitHighlight& highlight) {
        return highlight.m_AttackableRef == unit && highlight.m_eHighlightType == type;
    });
}

// A second call for the same unit and type changes nothing, so Remove needs to erase only one
// entry. The material copy is left empty until the first draw.
void UnitHighlightManager::Add(const AttackableRef& unit, EUnitHighlightType type) {
    if (s_Instance && s_Instance->FindDef(type) && s_Instance->Find(unit, type) == s_Instance->m_Highlights.end())
        s_Instance->m_Highlights.push_back({unit, type});
}

void UnitHighlightManager::Remove(const AttackableRef& unit, EUnitHighlightType type) {
    if (!s_Instance) return;
    if (const auto found = s_Instance->Find(unit, type); found != s_Instance->m_Highlights.end())
        s_Instance->m_Highlights.erase(found);
}

void UnitHighlightManager::RemoveAll(const AttackableRef& unit) {
    if (s_Instance)
        std::erase_if(s_Instance->m_Highlights,
                      [&](const UnitHighlight& highlight) { return highlight.m_AttackableRef == unit; });
}

void UnitHighlightManager::OnFrame(float /*dt*/) {
    // This comes before the duel check, so that a unit that goes during a duel loses its markers
    // too. Otherwise they would show up again on a pooled unit that returns with the same handle.
    // It also lets the loop below use UnitOf without a test.
    std::erase_if(m_Highlights, [](const UnitHighlight& highlight) { return !UnitOf(highlight.m_AttackableRef); });
    if (const Player* walker = Game::GetWalker(); walker && walker->IsDuelShown()) return;

    // 90 degrees about x lays the quad flat; at 30 degrees per second a full turn takes 12
    // seconds.
    const Quat flat = Math::FromEuler({90, kHighlightTurnRate * Time::SinceSceneLoaded(), 0});
    for (UnitHighlight& highlight : m_Highlights) {
        const AttackableObject& unit = *UnitOf(highlight.m_AttackableRef);
        const UnitHighlightDef& def = *FindDef(highlight.m_eHighlightType);
        if (!highlight.m_MtlInst) highlight.m_MtlInst = def.m_Material->Copy();
        // With a radius of 2 and a scale of 3 the quad is scaled by 6.
        Graphics::Draw(
            {.mesh = m_QuadMesh.get(),
             .material = highlight.m_MtlInst.get(),
             .matrix = Math::Compose(unit.GetPosition() + def.m_Offset, flat, Vec3(unit.ApproxRadius * def.m_Scale)),
             .source = this});
    }
}
