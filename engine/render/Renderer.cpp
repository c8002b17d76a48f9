#include "engine/render/Renderer.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RendererSet.h"

void Renderer::Describe(Fields<Renderer>& f) {
    f.Base<Component>();
    f.Field("materials", &Renderer::m_materials);
    f.Shorthand("material", &Renderer::ReadMaterial);
    FIELD(color);
    f.Field("sortingLayerNumber", &Renderer::sortingLayer);
    f.Shorthand("sortingLayer", &Renderer::SetSortingLayer);
    FIELD(sortingOrder);
    FIELD(castShadows);
    FIELD(receiveShadows);
    FIELD(lightmapIndex);
    FIELD(lightmapScaleOffset);
    FIELD(useLightProbes);
    FIELD(probeAnchor);
}

bool Renderer::ReadMaterial(std::string_view path) {
    std::shared_ptr<Material> material = Material::Find(path);
    if (material) m_materials = {material};
    return material != nullptr;
}

bool Renderer::SetSortingLayer(std::string_view name) {
    const std::optional<int> layer = SortingLayers::Find(name);
    sortingLayer = layer.value_or(sortingLayer);
    return layer.has_value();
}

void Renderer::OnEnabled() {
    Object().AddWatcher(*this);
    RendererSet::Current().Add(*this);
}

void Renderer::OnDisabled() {
    Object().RemoveWatcher(*this);
    RendererSet::Current().Remove(*this);
}

void Renderer::BoundsChanged() {
    if (m_listing.group >= 0 && !m_listing.stale) RendererSet::Current().NoteChanged(*this);
}

std::shared_ptr<Material> Renderer::SharedMaterial(int index) const {
    if (index == 0 && m_materials.empty()) return MaterialToDraw(0), m_defaultMaterial;
    return index >= 0 && index < std::ssize(m_materials) ? m_materials[index] : nullptr;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, int index) {
    assert(index >= 0);
    if (index >= std::ssize(m_materials)) m_materials.resize(index + 1);
    m_materials[index] = std::move(material);
}

Material& Renderer::OwnMaterial(int index) {
    const std::shared_ptr<Material> present = SharedMaterial(index);
    std::erase_if(m_ownMaterials, [](const auto& own) { return own.expired(); });
    for (const std::weak_ptr<Material>& own : m_ownMaterials)
        if (own.lock() == present) return *present;

    const Material* original = MaterialToDraw(index);
    SetMaterial(original ? original->Copy() : std::make_shared<Material>(nullptr), index);
    m_ownMaterials.push_back(m_materials[index]);
    return *m_materials[index];
}

const Renderer::Materials& Renderer::OwnMaterials() {
    for (int index = 0; index < std::max<ptrdiff_t>(std::ssize(m_materials), 1); ++index) OwnMaterial(index);
    return m_materials;
}

const Material* Renderer::MaterialToDraw(int index) const {
    if (!m_materials.empty())
        if (const Material* material = m_materials[std::min<size_t>(index, m_materials.size() - 1)].get())
            return material;
    if (!m_defaultMaterial) m_defaultMaterial = Material::Find(DefaultMaterial());
    return m_defaultMaterial.get();
}

DrawItem Renderer::Item(const Mesh& mesh, int materialIndex) const {
    return {.mesh = &mesh,
            .material = MaterialToDraw(materialIndex),
            .matrix = Object().LocalToWorld(),
            .tint = color,
            .values = &values,
            .sortingLayer = sortingLayer,
            .sortingOrder = sortingOrder,
            .receivesShadows = receiveShadows,
            .source = this};
}

void Renderer::AddSubMeshes(DrawList& list, DrawItem item) const {
    for (item.subMesh = 0; item.subMesh < item.mesh->SubMeshCount(); ++item.subMesh) {
        item.material = MaterialToDraw(item.subMesh);
        list.Add(item);
    }
}
