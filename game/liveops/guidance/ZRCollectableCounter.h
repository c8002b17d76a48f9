#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

class Image;
class ParticleEmitter;
class Slider;
class TextLabel;
class ZRCollectableCampaign;
class ZRTweener;
class ZRUIScreenButton;

// Shows how far a collection of tokens has come: the token, its name, "3 / 10" and a bar. Any part of it may be
// missing.
class ZRCollectableCounter final : public Component {
public:
    using ClickAction = std::function<void(std::string_view campaignReference)>;

    static void Describe(Fields<ZRCollectableCounter>& f);

    // Without such a campaign it stays hidden, whatever it is asked, until the next set-up.
    void Setup(std::string_view campaignReference, ClickAction onClick, bool hideWhenComplete);
    void Refresh();
    void SetActive(bool active);
    void ShowUI();
    void HideUI();

private:
    ZRCollectableCampaign* Campaign() const;  // looked up each time, since a load replaces the campaigns
    void OnClicked();

    Ref<SceneObject> m_rootObject;
    Ref<ZRUIScreenButton> m_clickableButton;
    Ref<Image> m_iconImage;
    Ref<TextLabel> m_titleText, m_counterText;
    Ref<ZRTweener> m_completeAnim;
    Ref<ParticleEmitter> m_completeParticles;
    Ref<Slider> m_progressBar;  // 0 to 1

    std::string m_campaign;  // its reference
    ClickAction m_onClickAction;
    Subscription m_clicked;
    bool m_hideWhenComplete = false;
    bool m_forceInactive = false;
};
