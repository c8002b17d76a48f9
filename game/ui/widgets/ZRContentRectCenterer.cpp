#include "game/ui/widgets/ZRContentRectCenterer.h"

#include <limits>
#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"

void ZRContentRectCenterer::Describe(Fields<ZRContentRectCenterer>& f) {
    f.Base<Component>();
    FIELD(ContentTransforms);
    FIELD(m_boundsImage);
}

ZRContentRectCenterer::Extents ZRContentRectCenterer::Update_TextBoxSizes() const {
    Extents extents{Vec2(std::numeric_limits<float>::max()), Vec2(std::numeric_limits<float>::lowest())};
    const auto include = [&extents](Vec2 middle, Vec2 size) {
        extents = {glm::min(extents.min, middle - size / 2.f), glm::max(extents.max, middle + size / 2.f)};
    };
    for (const SceneObject* content : ContentTransforms) {
        if (!content || !content->IsActive()) continue;
        const Vec2 position(content->LocalPosition());
        if (const auto* label = content->Get<TextLabel>())
            include(position + label->TextBounds().Center(), label->TextBounds().Size());
        if (const auto* image = content->Get<Image>()) include(position, image->GetRect().SizeDelta());
    }
    return extents.min.x <= extents.max.x ? extents : Extents();
}

float ZRContentRectCenterer::GetContainerWidth() const { return UIRect::Of(Object()).SizeDelta().x; }

void ZRContentRectCenterer::OnFrame(float) {
    const Extents extents = Update_TextBoxSizes();
    const Vec3 middle((extents.max + extents.min) / 2.f, 0);
    if (m_boundsImage) {
        UIRect::Of(*m_boundsImage).SetSizeDelta(extents.max - extents.min);
        m_boundsImage->SetLocalPosition(middle);
    }
    Object().SetLocalPosition(-middle);
    SetEnabled(false);
}
