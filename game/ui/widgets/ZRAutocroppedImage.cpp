#include "game/ui/widgets/ZRAutocroppedImage.h"

#include <fmt/format.h>

#include "engine/canvas/RawImage.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"

namespace {
constexpr int c_maxAssignAttempts = 5;
}

void ZRAutocroppedImage::Describe(Fields<ZRAutocroppedImage>& f) {
    f.Base<Component>();
    FIELD(m_verticalAlign);
    FIELD(m_autoRefreshOnEnable);
}

RawImage* ZRAutocroppedImage::GrabRawImageComponent() const { return Object().Get<RawImage>(); }

std::shared_ptr<Texture> ZRAutocroppedImage::texture() const {
    const RawImage* image = GrabRawImageComponent();
    return image ? image->GetTexture() : nullptr;
}

std::shared_ptr<Material> ZRAutocroppedImage::material() const {
    const RawImage* image = GrabRawImageComponent();
    return image ? image->GetMaterial() : nullptr;
}

void ZRAutocroppedImage::SetMaterial(std::shared_ptr<Material> material) {
    if (RawImage* image = GrabRawImageComponent()) image->SetMaterial(std::move(material));
}

void ZRAutocroppedImage::LoadAndAssignResource(std::string_view path, AtlasModes mode) {
    AssignTexture(Assets::Load<Texture>(path), mode);
}

void ZRAutocroppedImage::LoadAndAssignResource(std::string_view path, AtlasModes mode, VerticalAlign vertical) {
    SetAlignment(vertical);
    LoadAndAssignResource(path, mode);
}

void ZRAutocroppedImage::AssignTexture(std::shared_ptr<Texture> picture, AtlasModes mode) {
    if (!picture || !GrabRawImageComponent()) return;
    m_sourceTexture = std::move(picture);
    m_pendingMode = mode;
    m_attemptsLeft = ApplyTexture(mode) ? 0 : c_maxAssignAttempts;
}

bool ZRAutocroppedImage::ApplyTexture(AtlasModes mode) {
    RawImage& image = *GrabRawImageComponent();
    const Vec2 size = image.GetRect().Size();
    if (size.x <= 0 || size.y <= 0) {
        Log::Warning(fmt::format("Delaying texture assign by one frame ({}).", Object().Path()));
        return false;
    }

    m_fittedSize = size;
    Rect uv{0, mode == AtlasModes::TopHalf ? 0.5f : 0, 1, mode == AtlasModes::Full ? 1 : 0.5f};
    const float pictureAspect = m_sourceTexture->Width() / (uv.height * m_sourceTexture->Height());
    // With the left shift key held, an author sees all of it.
    const float shownAspect = Input::IsHeld(Key::LeftShift) ? pictureAspect : size.x / size.y;
    if (pictureAspect > shownAspect) {
        uv.width = shownAspect / pictureAspect;
        uv.x = (1 - uv.width) / 2;
    } else {
        const float cut = uv.height * (1 - pictureAspect / shownAspect);
        uv.y += m_verticalAlign == VerticalAlign::Top ? cut : m_verticalAlign == VerticalAlign::Center ? cut / 2 : 0;
        uv.height -= cut;
    }
    image.SetUvRect(uv);
    image.SetTexture(m_sourceTexture);
    return true;
}

void ZRAutocroppedImage::RemoveTexture(bool unloadResource) {
    RawImage* image = GrabRawImageComponent();
    if (!image) return;
    image->SetTexture(nullptr);
    if (unloadResource && m_sourceTexture) Assets::Release(m_sourceTexture->AssetPath());
    m_sourceTexture = nullptr;
    m_attemptsLeft = 0;
}

void ZRAutocroppedImage::RefreshLayout() { AssignTexture(texture(), AtlasModes::Full); }

void ZRAutocroppedImage::OnEnabled() {
    if (m_autoRefreshOnEnable && m_attemptsLeft == 0) RefreshLayout();
}

void ZRAutocroppedImage::OnFirstFrame() {
    if (!m_sourceTexture) RefreshLayout();
}

void ZRAutocroppedImage::OnFrame(float) {
    if (m_attemptsLeft > 0) {
        m_attemptsLeft = ApplyTexture(m_pendingMode) ? 0 : m_attemptsLeft - 1;
    } else if (m_sourceTexture) {
        const Vec2 size = GrabRawImageComponent()->GetRect().Size();  // it may follow the window's
        if (size != m_fittedSize && size.x > 0 && size.y > 0) ApplyTexture(m_pendingMode);
    }
}
