#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Color.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/items/Forward.h"

class Animator;
class Material;
class ParticleEmitter;
class Renderer;
class RewardInstance;
class Sprite;
class SpriteRenderer;
class ZRPauseFriendlyParticleSystem;

enum class CrateModelType {
    White,
    Green,
    Blue,
    Purple,
    Orange,
    Red,
    Gold,
    Ore,
    Consumable,
    Customisation,
    VIPToken,
    ValourMedal,
};
ENUM_NAMES(CrateModelType, White, Green, Blue, Purple, Orange, Red, Gold, Ore, Consumable, Customisation, VIPToken,
           ValourMedal);

// How a crate with one kind of content looks, moves and sounds.
struct AnimatedCrateVariation {
    static void Describe(Fields<AnimatedCrateVariation>& f);

    CrateModelType m_type = CrateModelType::White;
    std::vector<Ref<SceneObject>> m_decorObjects;
    std::vector<Ref<ParticleEmitter>> m_particleEffects;
    Color m_color = Color::White();
    Color m_glowColor = Color::White();
    std::string m_animName;        // a state of the crate's animator
    std::string m_openingSoundID;  // empty: the usual one
};

// A crate that falls, lands, strains and bursts open over its contents. One object serves every kind of content. It
// runs on unscaled time, since the hangar stands still meanwhile; its animator has to, as well.
class AnimatedCrate final : public ZRPoolable {
public:
    static void Describe(Fields<AnimatedCrate>& f);

    void Init(CrateModelType type);
    void SetContentsWargear(const InventoryItem& item);
    void SetContentsReward(const RewardInstance& reward);
    void Play();
    float GetOpeningProgress() const;  // 0 at the start, 1 once it is open
    void SetSpeedScale(float speed);
    float GetGroundShake() const;  // metres up or down, since it hit the ground
    SceneObject* GetCameraAttachTransform() const { return m_cameraAttachTransform; }

    // What its clips call.
    void AnimEvent_CrateImpactAudio(float volume);
    void AnimEvent_CrateDoorAudio();
    void AnimEvent_CrateOpenAudio();
    void AnimEvent_StartParticles();

    void OnFrame(float dt) override;

private:
    using Icon = Ref<SpriteRenderer>;

    const AnimatedCrateVariation* FindVariation(CrateModelType type) const;
    void Repaint(std::shared_ptr<Material>& own, const std::shared_ptr<Material>& shared, Color color);
    static void ShowIcon(SpriteRenderer* icon);
    static void ShowIcon(SpriteRenderer* icon, std::shared_ptr<Sprite> sprite);

    Ref<SceneObject> m_cameraAttachTransform;
    Ref<SceneObject> m_crateBase;  // its height above the ground drives the shadow
    Ref<Renderer> m_crateShadow;
    std::vector<AnimatedCrateVariation> m_crateSetups;
    std::vector<Ref<SceneObject>> m_hideChildrenOf;  // what must not carry over to the next use
    Icon m_iconWargearBase, m_iconWargearCutout, m_iconOre, m_iconGold, m_iconConsumable, m_iconCustomisation,
        m_iconValourMedal, m_iconCollectable;
    std::shared_ptr<Material> m_sharedTintableMtl, m_sharedGlowMtl;
    std::vector<Ref<ZRPauseFriendlyParticleSystem>> m_impactDust, m_itemSparkles;

    const AnimatedCrateVariation* m_variation = nullptr;  // one of m_crateSetups
    std::shared_ptr<Material> m_instancedTintableMaterial, m_instancedGlowMaterial;
    Ref<Animator> m_animator;
    float m_impact = 0;       // how hard it was, from 0 to 1
    float m_sinceImpact = 0;  // seconds
};
