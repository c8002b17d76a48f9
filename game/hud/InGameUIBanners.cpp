#include "game/hud/InGameUIBanners.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/ui/screens/UIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/screens/ZRUITweeners.h"

void InGameUIBanners::Describe(Fields<InGameUIBanners>& f) {
    f.Base<Component>();
    FIELD(m_root).Required();
    FIELD(m_labels).Required();
    FIELD(m_images).Required();
    FIELD(m_tweeners).Required();
    FIELD(m_successColor);
    FIELD(m_successTextID);
    FIELD(m_failureColor);
    FIELD(m_failureTextID);
}

void InGameUIBanners::OnCreated() {
    s_instance = this;
    SetActive(false, true);
}

void InGameUIBanners::SetActive(bool active, bool skipTween) {
    m_active = active;
    for (ZRUITweener* tweener : m_tweeners) {
        tweener->Play(active);
        if (skipTween && active) tweener->Skip();
        if (skipTween && !active) tweener->Reset();
    }
}

void InGameUIBanners::SetBannerMode(BannerMode mode, bool flipToRight) {
    m_root->SetActive(mode != BannerMode::Off);
    switch (mode) {
    case BannerMode::Off: break;
    case BannerMode::Success: Dress(m_successColor, m_successTextID, flipToRight); break;
    case BannerMode::Failure: Dress(m_failureColor, m_failureTextID, flipToRight); break;
    }
    SetActive(false, true);
}

void InGameUIBanners::Dress(Color color, const std::string& textID, bool flipToRight) {
    const float xScale = flipToRight ? -1 : 1;
    const Vec2 corner(flipToRight ? 1 : 0, 1);
    for (Image* image : m_images) {
        image->SetColor(color);
        image->GetRect().SetAnchors(corner, corner);
        SetXScaleOnRect(image->Object(), xScale);
    }
    for (TextLabel* label : m_labels) {
        label->SetText(GameText::Get(textID));
        SetXScaleOnRect(label->Object(), xScale);
    }
    for (ZRUITweener* tweener : m_tweeners) tweener->PosFromOffset.x = -xScale * std::abs(tweener->PosFromOffset.x);
}

void InGameUIBanners::SetXScaleOnRect(SceneObject& object, float xScale) {
    const Vec3 scale = object.LocalScale();
    object.SetLocalScale({xScale, scale.y, scale.z});
}

void InGameUIBanners::OnFrame(float) {
    const auto usesBanners = [](const ZRUIScreen* screen) {
        const UIScreen* page = screen ? screen->As<UIScreen>() : nullptr;
        return page && page->UsesBanners();
    };
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* next = screens.GetNextScreen();
    const bool wanted = usesBanners(screens.GetCurrentScreen()) && (!next || usesBanners(next));
    if (wanted != m_active) SetActive(wanted, false);
}
