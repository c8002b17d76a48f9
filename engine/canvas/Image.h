#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/core/EnumNames.h"

class Sprite;

// Shows a sprite in its rectangle, or without one a plain colour.
class Image : public Graphic, public ILayoutElement {
public:
    enum class Type {
        Simple,
        Sliced,  // the sprite's borders keep their size; like Simple for a sprite that has none
        Filled,  // only a part shows
    };
    friend ENUM_NAMES(Type, Simple, Sliced, Filled);
    enum class Fill { Horizontal, Vertical, Radial360 };
    friend ENUM_NAMES(Fill, Horizontal, Vertical, Radial360);
    enum class Side { Left, Top, Right, Bottom };
    friend ENUM_NAMES(Side, Left, Top, Right, Bottom);

    static void Describe(Fields<Image>& f);

    const std::shared_ptr<Sprite>& GetSprite() const { return m_sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    void SetOverrideSprite(std::shared_ptr<Sprite> sprite);  // shown in its place until none is set: a button's states
    const std::shared_ptr<Sprite>& ShownSprite() const { return m_overrideSprite ? m_overrideSprite : m_sprite; }

    Type GetType() const { return m_type; }
    void SetType(Type type);
    float FillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount);  // clamped to 0 to 1

    std::shared_ptr<Texture> MainTexture() const override;
    SizeWish Wish(Axis axis) override;

protected:
    void BuildMesh(UIMesh& mesh) override;

private:
    void ReplaceSprite(std::shared_ptr<Sprite>& slot, std::shared_ptr<Sprite> sprite);
    bool IsInPatches() const;
    Rect DrawnRect() const;
    void BuildPatches(UIMesh& mesh, const Rect& rect) const;
    void CutToFill(UIMesh& mesh, const Rect& rect) const;

    std::shared_ptr<Sprite> m_sprite;
    Type m_type = Type::Sliced;
    bool m_preserveAspect = false;  // of a picture without borders
    bool m_fillCenter = true;       // between the borders
    float m_spriteScale = 1;        // of borders
    Fill m_fill = Fill::Horizontal;
    Side m_fillFrom = Side::Left;  // where the fill begins
    bool m_clockwise = true;
    float m_fillAmount = 1;

    std::shared_ptr<Sprite> m_overrideSprite;
};
