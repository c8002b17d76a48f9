#include "engine/canvas/Image.h"

#include <utility>

#include "engine/canvas/HalfPlane.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/PerRun.h"
#include "engine/core/Recycled.h"
#include "engine/data/Fields.h"

namespace {

// A stretch of an image along one axis, and the stretch of the sprite that it shows, as fractions of the sprite.
struct Strip {
    float from, to;
    float spriteFrom, spriteTo;
    bool isBorder;
};

struct SliceAxis {
    float start, length;                        // of the image
    float spriteLength, lowBorder, highBorder;  // of the sprite
};

RecycledVector<Strip> SliceIntoStrips(const SliceAxis& axis, float borderScale) {
    const float inner = axis.start + axis.lowBorder * borderScale;
    const float outer = axis.start + axis.length - axis.highBorder * borderScale;
    const float spriteInner = axis.lowBorder / axis.spriteLength;
    const float spriteOuter = 1 - axis.highBorder / axis.spriteLength;

    RecycledVector<Strip> strips;
    if (axis.lowBorder > 0) strips.push_back({axis.start, inner, 0, spriteInner, true});
    if (inner < outer) strips.push_back({inner, outer, spriteInner, spriteOuter, false});
    if (axis.highBorder > 0) strips.push_back({outer, axis.start + axis.length, spriteOuter, 1, true});
    return strips;
}

Vec2 OutwardOf(Image::Side side) {
    constexpr Vec2 kOutward[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};
    return kOutward[static_cast<int>(side)];
}

Vec2 TurnedClockwise(Vec2 direction, float degrees) {
    const float sine = std::sin(degrees * Math::kRadiansPerDegree),
                cosine = std::cos(degrees * Math::kRadiansPerDegree);
    return {direction.x * cosine + direction.y * sine, direction.y * cosine - direction.x * sine};
}

// The wedge that lies clockwise of `from`, half a turn at most. Angles are those of a square stretched to `size`.
void ClipToWedge(UIMesh& mesh, Vec2 center, Vec2 size, Vec2 from, float degrees) {
    const HalfPlane sides[] = {HalfPlane::Through(center, TurnedClockwise(from, 90) / size),
                               HalfPlane::Through(center, TurnedClockwise(from, degrees - 90) / size)};
    ClipMesh(mesh, sides);
}

}  // namespace

void Image::Describe(Fields<Image>& f) {
    f.Base<Graphic>();
    f.Base<ILayoutElement>();
    f.Field("sprite", &Image::m_sprite);
    f.Field("type", &Image::m_type);
    f.Field("preserveAspect", &Image::m_preserveAspect);
    f.Field("fillCenter", &Image::m_fillCenter);
    f.Field("spriteScale", &Image::m_spriteScale);
    f.Field("fill", &Image::m_fill);
    f.Field("fillFrom", &Image::m_fillFrom);
    f.Field("clockwise", &Image::m_clockwise);
    f.Field("fillAmount", &Image::m_fillAmount);
    OPERATION(SetFillAmount);
}

void Image::SetSprite(std::shared_ptr<Sprite> sprite) { ReplaceSprite(m_sprite, std::move(sprite)); }

void Image::SetOverrideSprite(std::shared_ptr<Sprite> sprite) { ReplaceSprite(m_overrideSprite, std::move(sprite)); }

void Image::ReplaceSprite(std::shared_ptr<Sprite>& slot, std::shared_ptr<Sprite> sprite) {
    if (slot == sprite) return;
    slot = std::move(sprite);
    MarkMeshDirty();
    Layout::MarkDirty(Object());
}

void Image::SetType(Type type) {
    m_type = type;
    MarkMeshDirty();
    Layout::MarkDirty(Object());
}

void Image::SetFillAmount(float amount) {
    amount = amount > 0 ? std::min(amount, 1.f) : 0;
    if (std::exchange(m_fillAmount, amount) != amount) MarkMeshDirty();
}

std::shared_ptr<Texture> Image::MainTexture() const { return ShownSprite() ? ShownSprite()->GetTexture() : nullptr; }

bool Image::IsInPatches() const {
    return ShownSprite() && m_type != Type::Simple && ShownSprite()->Border() != Margins();
}

SizeWish Image::Wish(Axis axis) {
    // A plate behind a layout group must not make the group larger than its content.
    if (!ShownSprite() || Object().Get<LayoutGroup>()) return {};
    const Vec2 size = IsInPatches() ? ShownSprite()->Border().Total() * m_spriteScale : ShownSprite()->Size();
    return {.preferred = size[static_cast<int>(axis)]};
}

Rect Image::DrawnRect() const {
    const Rect rect = GetRect().LocalRect();
    if (!m_preserveAspect || !ShownSprite() || IsInPatches()) return rect;
    const Vec2 scales = rect.Size() / ShownSprite()->Size();
    const Vec2 size = ShownSprite()->Size() * std::min(scales.x, scales.y);
    const Vec2 min = rect.Min() + (rect.Size() - size) * GetRect().Pivot();
    return Rect::FromMinMax(min, min + size);
}

void Image::BuildMesh(UIMesh& mesh) {
    const Rect rect = DrawnRect();
    if (rect.width <= 0 || rect.height <= 0) return;
    if (IsInPatches()) {
        BuildPatches(mesh, rect);
    } else {
        mesh.AddRect(rect, ShownSprite() ? ShownSprite()->Uv() : Rect{0, 0, 1, 1}, Color32::From(GetColor()));
    }
    if (m_type == Type::Filled && m_fillAmount < 1) CutToFill(mesh, rect);
}

void Image::BuildPatches(UIMesh& mesh, const Rect& rect) const {
    const Sprite& sprite = *ShownSprite();
    const Margins& border = sprite.Border();
    // Where the borders do not fit they shrink on both axes alike, so that corners keep their shape.
    float borderScale = std::max(m_spriteScale, 0.f);
    for (int axis : {0, 1})
        if (border.Total()[axis] > 0) borderScale = std::min(borderScale, rect.Size()[axis] / border.Total()[axis]);

    const auto columns = SliceIntoStrips({rect.x, rect.width, sprite.Size().x, border.left, border.right}, borderScale);
    const auto rows = SliceIntoStrips({rect.y, rect.height, sprite.Size().y, border.bottom, border.top}, borderScale);
    const auto uvAt = [&](float x, float y) { return sprite.Uv().Min() + sprite.Uv().Size() * Vec2(x, y); };
    const Color32 color = Color32::From(GetColor());
    for (const Strip& row : rows) {
        for (const Strip& column : columns) {
            if (!m_fillCenter && !row.isBorder && !column.isBorder) continue;
            mesh.AddRect(Rect::FromMinMax({column.from, row.from}, {column.to, row.to}),
                         Rect::FromMinMax(uvAt(column.spriteFrom, row.spriteFrom), uvAt(column.spriteTo, row.spriteTo)),
                         color);
        }
    }
}

void Image::CutToFill(UIMesh& mesh, const Rect& rect) const {
    if (m_fillAmount <= 0) return mesh.Clear();
    const Vec2 half = rect.Size() / 2.f;
    const auto cutStraight = [&](Side from) {
        const Vec2 outward = OutwardOf(from);
        const HalfPlane edge = HalfPlane::Through(rect.Center() + outward * half * (1 - 2 * m_fillAmount), outward);
        ClipMesh(mesh, {&edge, 1});
    };
    if (m_fill == Fill::Horizontal) return cutStraight(m_fillFrom == Side::Right ? Side::Right : Side::Left);
    if (m_fill == Fill::Vertical) return cutStraight(m_fillFrom == Side::Top ? Side::Top : Side::Bottom);

    const float sweep = 360 * m_fillAmount;
    const Vec2 outward = OutwardOf(m_fillFrom), start = m_clockwise ? outward : TurnedClockwise(outward, 360 - sweep);
    if (sweep <= 180) return ClipToWedge(mesh, rect.Center(), half, start, sweep);
    struct Spare : UIMesh {};  // kept for its memory: a ring that fills is cut anew in every frame
    UIMesh& secondHalf = PerRun<Spare>();
    secondHalf.Clear();
    secondHalf.vertices = mesh.vertices;
    secondHalf.indices = mesh.indices;
    ClipToWedge(mesh, rect.Center(), half, start, 180);
    ClipToWedge(secondHalf, rect.Center(), half, -start, sweep - 180);
    for (uint32_t index : secondHalf.indices) mesh.indices.push_back(mesh.AddVertex(secondHalf.vertices[index]));
}
