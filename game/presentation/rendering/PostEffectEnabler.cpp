#include "game/presentation/rendering/PostEffectEnabler.h"

#include "engine/data/Fields.h"
#include "engine/render/BloomEffect.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/rendering/ColorGrading.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "game/shell/Global.h"
#include "game/ui/input/ControlsManager.h"

void Bloom::Describe(Fields<Bloom>& f) { f.Base<Component>(); }

void PostEffectEnabler::Describe(Fields<PostEffectEnabler>& f) { f.Base<Component>(); }

void PostEffectEnabler::OnCreated() {
    m_colorGrading = Object().Get<ColorGrading>();
    m_bloom = Object().Get<Bloom>();
    m_postFX = Object().Get<ZRMultiPostFX>();
    PermitForTier();  // one that is added in mid-frame would else let one picture through with every effect
}

void PostEffectEnabler::OnFrame(float) { PermitForTier(); }

void PostEffectEnabler::PermitForTier() {
    // Only a bloom needs what is brighter than white. Without one a blurred world is drawn in the screen's format, with
    // the code that the driver already has.
    const bool frontend = !Global::IsInGame();
    if (Camera* camera = Object().Get<Camera>())
        camera->hdr = PerformanceManager::BloomEnabled(frontend) || Object().Get<BloomEffect>();

    if (m_bloom) m_bloom->SetEnabled(PerformanceManager::BloomEnabled(false));
    if (m_colorGrading) {
        const Player* walker = Game::GetWalker();
        const bool inDuel = walker && walker->IsDuelShown();
        m_colorGrading->SetEnabled(inDuel && PerformanceManager::ColorGradingEnabled(false));
    }
    if (!m_postFX) return;

    const auto permit = [&](ZRPostFX effect, bool permitted) {
        if (m_postFX->IsPermitted(effect) != permitted) m_postFX->PermitEffect(effect, permitted);
    };
    permit(ZRPostFX::Bloom, PerformanceManager::BloomEnabled(frontend));
    permit(ZRPostFX::MaskedBlur, ZR::ControlsManager::State().ZoomIsAvailable());
    permit(ZRPostFX::LUT, PerformanceManager::ColorGradingEnabled(frontend));
}
