#pragma once

#include <memory>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Ref.h"

class AttackDef;
class Material;
class Mesh;
class SceneObject;

// A Quad is a streak along its x that turns its face to the camera; a Mesh is stretched backwards along its z.
enum class BulletDefRenderType { Quad, Mesh };
ENUM_NAMES(BulletDefRenderType, Quad, Mesh);

// One kind of bullet: what it does, how fast it flies and how it looks. See assets/data/bullets/.
class BulletDef final : public DataAsset {
public:
    static void Describe(Fields<BulletDef>& f);

    // None makes it a tracer, which only shows a shot that its weapon has already dealt, and ends at the aim point.
    std::shared_ptr<AttackDef> AttackDefiniton;
    float Speed = 0;   // metres per second
    float Length = 0;  // metres, of the streak
    float Width = 0;
    BulletDefRenderType RenderType = BulletDefRenderType::Quad;
    std::shared_ptr<Mesh> RenderMesh;
    std::shared_ptr<Material> RenderMtl;
    Ref<SceneObject> ImpactTemplate;  // may be none
};
