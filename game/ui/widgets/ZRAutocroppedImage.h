#pragma once

#include <memory>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Material;
class RawImage;
class Texture;

// Shows a texture in its object's raw image, cut to that shape and never stretched.
class ZRAutocroppedImage : public Component {
public:
    enum class VerticalAlign { Center, Top, Bottom };  // the part that is kept; sideways it is always the middle
    friend ENUM_NAMES(VerticalAlign, Center, Top, Bottom);
    enum class AtlasModes { Full, TopHalf, BottomHalf };  // of a texture with two pictures, one above the other
    friend ENUM_NAMES(AtlasModes, Full, TopHalf, BottomHalf);

    static void Describe(Fields<ZRAutocroppedImage>& f);

    void SetAlignment(VerticalAlign vertical) { m_verticalAlign = vertical; }
    void LoadAndAssignResource(std::string_view path, AtlasModes mode);
    void LoadAndAssignResource(std::string_view path, AtlasModes mode, VerticalAlign vertical);
    // While the image has no size yet, it is tried again in each of the next frames.
    void AssignTexture(std::shared_ptr<Texture> picture, AtlasModes mode);
    void RemoveTexture(bool unloadResource);
    void RefreshLayout();

    std::shared_ptr<Texture> texture() const;
    std::shared_ptr<Material> material() const;
    void SetMaterial(std::shared_ptr<Material> material);

    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    RawImage* GrabRawImageComponent() const;
    bool ApplyTexture(AtlasModes mode);

    VerticalAlign m_verticalAlign = VerticalAlign::Center;
    bool m_autoRefreshOnEnable = false;

    std::shared_ptr<Texture> m_sourceTexture;
    AtlasModes m_pendingMode = AtlasModes::Full;
    int m_attemptsLeft = 0;
    Vec2 m_fittedSize;
};
