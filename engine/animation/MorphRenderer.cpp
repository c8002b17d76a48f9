/*
 * Draws a mesh, with a second one as morph target when their vertex counts match, and passes the
 * blend along clamped to 0 to 1.
 */
#include "engine/animation/MorphRenderer.h"

#include "engine/data/Fields.h"
#include "engine/render/Mesh.h"

void MorphRenderer::Describe(Fields<MorphRenderer>& f) {
    f.Base<Renderer>();
    FIELD(mesh);
    FIELD(nextMesh);
    FIELD(blend);
}

Bounds MorphRenderer::WorldBounds() const {
    Bounds bounds = mesh ? mesh->GetBounds() : Bounds();
    // Covers both poses whatever the blend, so the bounds do not depend on it.
    if (Morphs()) bounds.Encapsulate(nextMesh->GetBounds());
    return bounds.Transformed(Object().LocalToWorld());
}

void MorphRenderer::Submit(DrawList& list) {
    if (!mesh) return;
    values.SetFloat("_AnimBlend", Math::Clamp01(blend));
    DrawItem item = Item(*mesh);
    if (Morphs()) item.morphTarget = nextMesh.get();
    AddSubMeshes(list, item);
}

bool MorphRenderer::Morphs() const {
    return mesh && nextMesh && mesh->Data().vertices.size() == nextMesh->Data().vertices.size();
}
