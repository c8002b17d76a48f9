/*
 * Binds a set of optional widgets to one campaign, which is kept by its reference and not by
 * pointer. Setup checks that the campaign exists and does the first Refresh; later changes to the
 * counts show only after another Refresh. ShowUI and HideUI switch m_rootObject, while SetActive
 * switches the component's own object.
 */
#include "game/liveops/guidance/ZRCollectableCounter.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/LetterCase.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Slider.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/foundation/text/GameText.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void ZRCollectableCounter::Describe(Fields<ZRCollectableCounter>& f) {
    f.Base<Component>();
    FIELD(m_rootObject);
    FIELD(m_clickableButton);
    FIELD(m_iconImage);
    FIELD(m_titleText);
    FIELD(m_counterText);
    FIELD(m_completeAnim);
    FIELD(m_completeParticles);
    FIELD(m_progressBar);
}

ZRCollectableCampaign* ZRCollectableCounter::Campaign() const {
    return ZRCollectablesManager::Instance().GetCollectionCampaign(m_campaign);
}

void ZRCollectableCounter::Setup(std::string_view campaignReference, ClickAction onClick, bool hideWhenComplete) {
    m_campaign = campaignReference;
    m_onClickAction = std::move(onClick);
    m_hideWhenComplete = hideWhenComplete;
    // Campaign looks up m_campaign, so that has to be set first. The flag is worked out afresh
    // each time, which lets a counter that was hidden for want of a campaign come back on a later
    // Setup.
    m_forceInactive = !Campaign();
    if (m_forceInactive) return HideUI();
    Refresh();
    if (m_clickableButton) m_clicked = m_clickableButton->onClick.Listen([this] { OnClicked(); });
}

void ZRCollectableCounter::Refresh() {
    // A campaign deleted since Setup also ends here, and the widgets keep what they last showed.
    const ZRCollectableCampaign* campaign = m_forceInactive ? nullptr : Campaign();
    if (!campaign) return;
    const bool complete = campaign->IsComplete();
    if (complete && m_hideWhenComplete) return HideUI();
    ShowUI();

    if (m_iconImage) m_iconImage->SetSprite(Assets::Load<Sprite>("Collectables/" + campaign->TokenReference));
    if (m_titleText)
        m_titleText->SetText(
            GameText::Get(fmt::format("STR_COLLECTABLE_TOKEN_{}_PL", UpperCase(campaign->TokenReference))));
    if (m_counterText)
        m_counterText->SetText(fmt::format("{} / {}", campaign->CurrentCollected, campaign->TotalCollectables));
    if (m_progressBar) m_progressBar->SetValueSilently(campaign->Progress());
    // Both branches matter: a counter may be set up again for an unfinished campaign and must then
    // drop the effects of the finished one.
    if (m_completeAnim) complete ? m_completeAnim->Play(true) : m_completeAnim->Reset();
    if (m_completeParticles) complete ? m_completeParticles->Play() : m_completeParticles->Stop();
}

void ZRCollectableCounter::SetActive(bool active) {
    if (!m_forceInactive) Object().SetActive(active);
}

void ZRCollectableCounter::ShowUI() { SceneUtil::SetActive(m_rootObject, true); }

void ZRCollectableCounter::HideUI() { SceneUtil::SetActive(m_rootObject, false); }

void ZRCollectableCounter::OnClicked() {
    // The callback may be empty, and calling an empty std::function throws. It gets a view of
    // m_campaign, so it must copy the text to keep it.
    if (m_onClickAction) m_onClickAction(m_campaign);
}
