/*
 * Switches a group of renderers between the materials they share with others and private copies
 * that can be changed for one unit alone. Init comes first: it records the renderers and makes the
 * copies, or refreshes the copies if the renderers are the same as before. The setters write to
 * the copies, so their effect shows while UseInstancedMaterials is in force.
 */
#include "game/combat/AttackableObjectMaterials.h"

#include <algorithm>
#include <utility>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"

namespace attackable_materials {
namespace {

using Materials = AttackableObjectMaterials::Materials;

// Each material that stands in `from` gives way to the one at the same place in `to`.
Materials Swapped(Materials materials, const Materials& from, const Materials& to) {
    // `from` and `to` must run in parallel, as the place found in one is used in the other. A
    // material not in `from` is kept.
    for (std::shared_ptr<Material>& material : materials)
        if (const auto found = std::ranges::find(from, material); found != from.end())
            material = to[found - from.begin()];
    return materials;
}

}  // namespace
}  // namespace attackable_materials

void AttackableObjectMaterials::Init(const std::vector<Ref<Renderer>>& renderers, bool forceReinit) {
    // Compares the renderers themselves, in order; the same ones in another order are recorded
    // anew.
    const bool sameRenderers = std::ranges::equal(renderers, m_Renderers, {}, &Ref<Renderer>::Get, &Ref<Renderer>::Get);
    if (forceReinit || !m_Initialised || !sameRenderers) return Record(renderers);

    // Reuses the copies of the last recording and overwrites them from the shared materials, so
    // that changes made for an earlier use do not linger.
    for (size_t i = 0; i < m_SharedMaterials.size(); ++i) m_InstancedMaterials[i]->CopyFrom(*m_SharedMaterials[i]);
    UseSharedMaterials();
}

// `renderers` must not be this object's own list, which is emptied before the argument is read.
void AttackableObjectMaterials::Record(const std::vector<Ref<Renderer>>& renderers) {
    // A copy that is still in use must not be taken for a shared material; whatever else was put there since stays.
    for (Renderer* renderer : m_Renderers)
        if (renderer && m_UsingInstancedMaterials)
            renderer->SetMaterials(
                attackable_materials::Swapped(renderer->SharedMaterials(), m_InstancedMaterials, m_SharedMaterials));

    *this = {};
    m_Initialised = true;
    m_Renderers = renderers;
    for (const Renderer* renderer : m_Renderers) {
        // A renderer that is gone still gets an empty entry, which keeps m_OriginalMtls in step
        // with m_Renderers.
        for (const auto& material : m_OriginalMtls.emplace_back(renderer ? renderer->SharedMaterials() : Materials())) {
            // One copy is made for each distinct material. Slots holding A, B and A give two
            // copies, and both A slots later use the first. Empty slots get none.
            if (!material || std::ranges::count(m_SharedMaterials, material) > 0) continue;
            m_SharedMaterials.push_back(material);
            m_InstancedMaterials.push_back(material->Copy());
        }
    }
}

void AttackableObjectMaterials::UseSharedMaterials() {
    // Does nothing unless the copies are in use, so repeated calls leave the renderers untouched.
    if (!std::exchange(m_UsingInstancedMaterials, false)) return;
    for (size_t i = 0; i < m_Renderers.size(); ++i)
        if (m_Renderers[i]) m_Renderers[i]->SetMaterials(m_OriginalMtls[i]);
}

void AttackableObjectMaterials::UseInstancedMaterials() {
    if (std::exchange(m_UsingInstancedMaterials, true)) return;
    for (size_t i = 0; i < m_Renderers.size(); ++i) {
        for (int slot = 0; m_Renderers[i] && slot < std::ssize(m_OriginalMtls[i]); ++slot) {
            // The shared material's place is also that of its copy. An empty slot is not found
            // here and stays empty.
            const auto shared = std::ranges::find(m_SharedMaterials, m_OriginalMtls[i][slot]);
            if (shared != m_SharedMaterials.end())
                m_Renderers[i]->SetMaterial(m_InstancedMaterials[shared - m_SharedMaterials.begin()], slot);
        }
    }
}

void AttackableObjectMaterials::SetShaderKeyword(ShaderName keyword, bool enable) {
    for (const auto& material : m_InstancedMaterials) material->SetKeyword(keyword, enable);
}

void AttackableObjectMaterials::SetShaderVariant(std::string_view suffix) {
    for (const auto& material : m_InstancedMaterials) {
        const std::shared_ptr<Shader>& shader = material->GetShader();
        // A shader that already has the suffix is passed over, so a second call does not append it
        // twice. If no variant is found, the copy keeps its shader.
        if (!shader || shader->Name().ends_with(suffix)) continue;
        if (auto variant = Shader::Find(shader->Name() + std::string(suffix))) material->SetShader(std::move(variant));
    }
}

void AttackableObjectMaterials::SetFloat(ShaderName property, float value) {
    for (const auto& material : m_InstancedMaterials) material->SetFloat(property, value);
}
