#include "game/screens/knight/loot/AnimatedCrate.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/effects/SpriteRenderer.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/animation/ParticleHelpers.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/items/InventoryItem.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/widgets/UIIcons.h"

namespace animated_crate {

constexpr float kShadowlessHeight = 5;  // metres
constexpr float kDoorVolume = 0.7f;
constexpr float kHeadStart = 0.01f;  // seconds, so that particles show in the frame in which they begin

}  // namespace animated_crate

void AnimatedCrateVariation::Describe(Fields<AnimatedCrateVariation>& f) {
    FIELD(m_type);
    FIELD(m_decorObjects);
    FIELD(m_particleEffects);
    FIELD(m_color);
    FIELD(m_glowColor);
    FIELD(m_animName);
    FIELD(m_openingSoundID);
}

void AnimatedCrate::Describe(Fields<AnimatedCrate>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_cameraAttachTransform);
    FIELD(m_crateBase).Required();
    FIELD(m_crateShadow).Required();
    FIELD(m_crateSetups);
    FIELD(m_hideChildrenOf);
    FIELD(m_iconWargearBase);
    FIELD(m_iconWargearCutout);
    FIELD(m_iconOre);
    FIELD(m_iconGold);
    FIELD(m_iconConsumable);
    FIELD(m_iconCustomisation);
    FIELD(m_iconValourMedal);
    FIELD(m_iconCollectable);
    FIELD(m_sharedTintableMtl);
    FIELD(m_sharedGlowMtl);
    FIELD(m_impactDust);
    FIELD(m_itemSparkles);
    OPERATION(Init);
    OPERATION(Play);
    OPERATION(AnimEvent_CrateImpactAudio);
    OPERATION(AnimEvent_CrateDoorAudio);
    OPERATION(AnimEvent_CrateOpenAudio);
    OPERATION(AnimEvent_StartParticles);
}

const AnimatedCrateVariation* AnimatedCrate::FindVariation(CrateModelType type) const {
    if (m_crateSetups.empty()) return nullptr;
    const AnimatedCrateVariation* found = &m_crateSetups.front();
    for (const AnimatedCrateVariation& variation : m_crateSetups)
        if (variation.m_type == type) found = &variation;
    return found;
}

void AnimatedCrate::Init(CrateModelType type) {
    m_variation = FindVariation(type);
    for (const SceneObject* parent : m_hideChildrenOf) {
        if (!parent) continue;
        for (SceneObject* child : std::vector(parent->Children())) child->SetActive(false);
    }
    if (m_variation) {
        SceneUtil::SetActive(m_variation->m_decorObjects, true);
        Repaint(m_instancedTintableMaterial, m_sharedTintableMtl, m_variation->m_color);
        Repaint(m_instancedGlowMaterial, m_sharedGlowMtl, m_variation->m_glowColor);
    }
    AudioBankSetup::InitializeOn(Object());
    m_animator = Object().Get<Animator>();
    m_crateShadow->SetEnabled(false);
    m_impact = 0;
}

void AnimatedCrate::Repaint(std::shared_ptr<Material>& own, const std::shared_ptr<Material>& shared, Color color) {
    if (!shared) return;
    const bool isNew = !own;
    if (isNew) own = shared->Copy();
    own->SetMainColor(color);
    if (!isNew) return;
    for (Renderer* renderer : Object().GetAllBelow<Renderer>(Hidden::Include))
        for (int i = 0; i < std::ssize(renderer->SharedMaterials()); ++i)
            if (renderer->SharedMaterial(i) == shared) renderer->SetMaterial(own, i);
}

void AnimatedCrate::ShowIcon(SpriteRenderer* icon) {
    if (icon) icon->Object().SetActive(true);
}

void AnimatedCrate::ShowIcon(SpriteRenderer* icon, std::shared_ptr<Sprite> sprite) {
    if (icon) icon->sprite = std::move(sprite);
    ShowIcon(icon);
}

void AnimatedCrate::SetContentsWargear(const InventoryItem& item) {
    const UIIcons& icons = UIIcons::GetInstance();
    ShowIcon(m_iconWargearBase, icons.GetWargearIconSmall(item.GetSubType(), false));
    ShowIcon(m_iconWargearCutout, icons.GetWargearIconSmall(item.GetSubType(), true));
    if (m_iconWargearBase) m_iconWargearBase->color = item.GetQualityColor();
}

void AnimatedCrate::SetContentsReward(const RewardInstance& reward) {
    const UIIcons& icons = UIIcons::GetInstance();
    if (const auto* currency = reward.GetInstanceData<RewardInstanceDataCurrency>()) {
        switch (currency->m_curType) {
        case ECurrencyType::Soft: return ShowIcon(m_iconOre);
        case ECurrencyType::Hard: return ShowIcon(m_iconGold);
        case ECurrencyType::ValourMedal: return ShowIcon(m_iconValourMedal);
        case ECurrencyType::Count: return;
        }
    }
    if (reward.GetInstanceData<RewardInstanceDataCustomisation>()) return ShowIcon(m_iconCustomisation);
    if (const auto* consumable = reward.GetInstanceData<RewardInstanceDataConsumable>())
        return ShowIcon(m_iconConsumable, icons.GetConsumableIcon(consumable->m_consumable));
    if (const auto* token = reward.GetInstanceData<RewardInstanceDataCollectableToken>())
        ShowIcon(m_iconCollectable, icons.GetCollectableTokenIcon(static_cast<int>(token->m_tokenType)));
}

void AnimatedCrate::Play() {
    if (m_animator && m_variation) m_animator->Play(m_variation->m_animName);
    ZRAudio::Play2D("LootCrate_FallWhoosh");
}

float AnimatedCrate::GetOpeningProgress() const { return m_animator ? m_animator->NormalizedTime() : 1; }

void AnimatedCrate::SetSpeedScale(float speed) {
    if (m_animator) m_animator->speed = speed;
}

float AnimatedCrate::GetGroundShake() const {
    constexpr float kDepth = 0.45f, kCalming = 8, kWaves = 42;  // metres; both per second
    return kDepth * m_impact * std::exp(-kCalming * m_sinceImpact) * std::sin(kWaves * m_sinceImpact);
}

void AnimatedCrate::AnimEvent_CrateImpactAudio(float volume) {
    m_impact = volume;
    m_sinceImpact = 0;
    ZRAudio::Play2D("LootCrate_Impact", volume);
    for (ZRPauseFriendlyParticleSystem* dust : m_impactDust)
        if (dust && !dust->IsPlaying()) dust->Play();
}

void AnimatedCrate::AnimEvent_CrateDoorAudio() { ZRAudio::Play2D("LootCrate_DoorOpen", animated_crate::kDoorVolume); }

void AnimatedCrate::AnimEvent_CrateOpenAudio() {
    const bool hasOwn = m_variation && !m_variation->m_openingSoundID.empty();
    ZRAudio::Play2D(hasOwn ? m_variation->m_openingSoundID : "LootCrate_OpenStandard");
}

void AnimatedCrate::AnimEvent_StartParticles() {
    if (!m_variation) return;
    for (ParticleEmitter* effect : m_variation->m_particleEffects) {
        if (!effect) continue;
        effect->Object().SetActive(true);
        if (Time::Scale() == 0) {
            effect->Restart();
            effect->Advance(animated_crate::kHeadStart);
        } else {
            effect->Play();
        }
    }
    for (ZRPauseFriendlyParticleSystem* sparkles : m_itemSparkles) {
        if (!sparkles) continue;
        sparkles->Object().SetActive(true);
        sparkles->Play();
    }
}

void AnimatedCrate::OnFrame(float) {
    m_sinceImpact += RealTime::deltaTime();
    if (m_variation)
        for (ParticleEmitter* effect : m_variation->m_particleEffects)
            if (effect) effect->Advance(RealTime::deltaTime());

    const float height = m_crateBase->LocalPosition().y;
    const float alpha = Math::Clamp01(1 - height / animated_crate::kShadowlessHeight);
    m_crateShadow->OwnMaterial().SetMainColor(Color::Black().WithAlpha(alpha));
    m_crateShadow->SetEnabled(true);
}
