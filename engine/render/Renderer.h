#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

// The base of whatever is drawn in the world. A subclass says where it is and, when a camera sees it, hands in its
// geometry, which it may have built just then:
//
//     void RibbonRenderer::Submit(DrawList& list) {
//         const Mesh band = m_meshes.Build([&](MeshData& data) { ... });  // a MeshRecycler
//         DrawItem item = Item(band);
//         item.matrix = Mat4();  // the points are in the world
//         list.Add(item);
//     }
//
// One that overrides a step of this class calls this class's too.
class Renderer : public Component, private PlacementWatcher {
public:
    using Materials = std::vector<std::shared_ptr<Material>>;

    static void Describe(Fields<Renderer>& f);  // material="Lit" stands for a list of one

    virtual Bounds WorldBounds() const = 0;
    virtual void Submit(DrawList& list) = 0;  // must not switch, make or destroy renderers

    // One for each sub-mesh. Changing a shared one changes everything that has it.
    const Materials& SharedMaterials() const { return m_materials; }
    std::shared_ptr<Material> SharedMaterial(int index = 0) const;  // none past the end
    void SetMaterials(Materials materials) { m_materials = std::move(materials); }
    void SetMaterial(std::shared_ptr<Material> material, int index = 0);
    // Puts a copy that only this renderer has in the shared one's place, the first time.
    Material& OwnMaterial(int index = 0);
    const Materials& OwnMaterials();

    bool SetSortingLayer(std::string_view name);  // false for no such layer

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override { BoundsChanged(); }

    Color color = Color::White();  // multiplies whatever the material shows
    ShaderValues values;           // over those of its materials
    int sortingLayer = 0;          // by name in files
    int sortingOrder = 0;
    bool castShadows = false;  // true at first for meshes; only what is opaque does
    bool receiveShadows = true;
    int lightmapIndex = -1;  // into BakedLight's lightmaps
    Vec4 lightmapScaleOffset{1, 1, 0, 0};
    bool useLightProbes = false;
    Ref<SceneObject> probeAnchor;  // none: the middle of its bounds

protected:
    // Filled in with this renderer's place, settings and material of that index.
    DrawItem Item(const Mesh& mesh, int materialIndex = 0) const;
    // Adds each sub-mesh of `item.mesh` with its material, or the last one where there are too few.
    void AddSubMeshes(DrawList& list, DrawItem item) const;
    // The material of one that was given none.
    virtual std::string_view DefaultMaterial() const { return "Lit"; }

    // WorldBounds is asked before every camera, unless a subclass promises here that they change only when its object
    // moves or it calls BoundsChanged.
    virtual bool HasSteadyBounds() const { return false; }
    void BoundsChanged();
    const Material* MaterialToDraw(int index) const;

private:
    friend class RendererSet;

    void OnMoved() override { BoundsChanged(); }
    bool ReadMaterial(std::string_view path);

    Materials m_materials;
    std::vector<std::weak_ptr<Material>> m_ownMaterials;
    mutable std::shared_ptr<Material> m_defaultMaterial;
    struct Listing {
        int group = -1;
        int index = 0;
        bool stale = false;
    } m_listing;
};
