#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/render/ShaderValues.h"

class Material;
class Renderer;

// Switches a unit between the materials that it shares with its kind and copies of its own, on which damage, glow and
// dissolving can be shown.
class AttackableObjectMaterials {
public:
    using Materials = std::vector<std::shared_ptr<Material>>;

    // Leaves the shared materials in use and the copies clean. `forceReinit` looks at the renderers' materials anew.
    void Init(const std::vector<Ref<Renderer>>& renderers, bool forceReinit);
    void UseSharedMaterials();
    void UseInstancedMaterials();
    const Materials& GetInstancedMaterials() const { return m_InstancedMaterials; }

    // These change the copies, so they show only while those are in use.
    void SetShaderKeyword(ShaderName keyword, bool enable);
    void SetShaderVariant(std::string_view suffix);  // "_Dissolve", where there is a shader of that name
    void SetFloat(ShaderName property, float value);

private:
    void Record(const std::vector<Ref<Renderer>>& renderers);

    std::vector<Ref<Renderer>> m_Renderers;
    std::vector<Materials> m_OriginalMtls;  // by renderer
    Materials m_SharedMaterials;            // each once
    Materials m_InstancedMaterials;         // their copies, in the same order
    bool m_UsingInstancedMaterials = false;
    bool m_Initialised = false;
};
