#include "engine/effects/SpriteRenderer.h"

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Mesh.h"

void SpriteRenderer::Describe(Fields<SpriteRenderer>& f) {
    f.Base<Renderer>();
    FIELD(sprite);
    FIELD(unitsPerMetre);
}

Bounds SpriteRenderer::WorldBounds() const {
    const Rect rect = LocalRect();
    return Bounds::FromMinMax(Vec3(rect.Min(), 0), Vec3(rect.Max(), 0)).Transformed(Object().LocalToWorld());
}

void SpriteRenderer::Submit(DrawList& list) {
    if (!sprite) return;
    MeshData data;
    data.AddRect(LocalRect(), Color32::From(Color::White()), sprite->Uv());
    const Mesh quad(std::move(data));
    DrawItem item = Item(quad);
    item.mainTexture = sprite->GetTexture();
    list.Add(item);
}

Rect SpriteRenderer::LocalRect() const {
    if (!sprite || unitsPerMetre <= 0) return {};
    const Vec2 size = sprite->Size() / unitsPerMetre;
    return Rect::FromMinMax(-size * sprite->Pivot(), size * (1.f - sprite->Pivot()));
}
