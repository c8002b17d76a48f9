#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class TextLabel;
class ZRUITweener;

// The strip over a mission's menus that says whether it was won or lost. It slides in for every screen that uses it.
class InGameUIBanners final : public Component {
public:
    enum class BannerMode { Off, Success, Failure };

    static void Describe(Fields<InGameUIBanners>& f);
    static InGameUIBanners* GetInstance() { return s_instance; }

    void SetBannerMode(BannerMode mode, bool flipToRight = false);  // leaves it slid out
    void SetActive(bool active, bool skipTween);
    static void SetXScaleOnRect(SceneObject& object, float xScale);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Dress(Color color, const std::string& textID, bool flipToRight);

    static inline Ref<InGameUIBanners> s_instance;

    Ref<SceneObject> m_root;
    std::vector<Ref<TextLabel>> m_labels;  // below the images, so that mirroring both leaves them readable
    std::vector<Ref<Image>> m_images;
    std::vector<Ref<ZRUITweener>> m_tweeners;
    Color m_successColor, m_failureColor;
    std::string m_successTextID, m_failureTextID;

    bool m_active = false;
};
