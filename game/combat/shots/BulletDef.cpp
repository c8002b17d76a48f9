#include "game/combat/shots/BulletDef.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "game/combat/AttackDef.h"

void BulletDef::Describe(Fields<BulletDef>& f) {
    f.Base<DataAsset>();
    FIELD(AttackDefiniton);
    FIELD(Speed);
    FIELD(Length);
    FIELD(Width);
    FIELD(RenderType);
    FIELD(RenderMesh);
    FIELD(RenderMtl);
    FIELD(ImpactTemplate);
}
