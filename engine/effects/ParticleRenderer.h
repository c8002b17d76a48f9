#pragma once

#include <memory>

#include "engine/effects/ParticleLook.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

// Draws the particles of the emitter on its object, as flat pictures or as small tumbling meshes. Its material is
// "Additive" unless it is given one, or "Lit" for meshes; a `color` above 1 makes them bloom.
class ParticleRenderer final : public Renderer, public ParticleLook {
public:
    static void Describe(Fields<ParticleRenderer>& f);

    void OnLoaded() override;
    Bounds WorldBounds() const override;
    void Submit(DrawList& list) override;

    std::shared_ptr<Mesh> mesh;  // one metre across
    float keepAway = 0;  // metres from the camera; from twice as far a picture fades out, and nearer there is none

private:
    std::string_view DefaultMaterial() const override { return mesh ? "Lit" : "Additive"; }
    bool ShowsFrontFacesOnly() const;
    void AddPictures(MeshData& data, const ParticleEmitter& emitter, const Camera* camera) const;
    Color32 ColorAt(Vec3 corner, Color32 color, const Camera* camera) const;
    void AddMeshes(MeshData& data, const ParticleEmitter& emitter) const;

    MeshRecycler m_meshes;
};
