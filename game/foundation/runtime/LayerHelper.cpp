#include "game/foundation/runtime/LayerHelper.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"

namespace {

int RequiredLayer(std::string_view name) {
    const std::optional<int> layer = Layers::Find(name);
    if (!layer) Log::Error(fmt::format("the layer table has no \"{}\"", name));
    return layer.value_or(0);
}

struct GameLayers {
    void Fill() {
        s_bInitialised = true;
        s_iDefaultLayer = RequiredLayer("Default");
        s_iCorpseLayer = RequiredLayer("Corpses/Debris");
        s_iShieldLayer = RequiredLayer("Hitbox - Shield");
        s_iPlayerLayer = RequiredLayer("Hitbox - Player");
        s_iHUDLayer = RequiredLayer("UI - Background");
        s_iWeaponSelectLayer = RequiredLayer("Hitbox - Weapon Select");
        s_iSceneryLayer = RequiredLayer("Hitbox - Scenery");
        s_iIgnoreRaycastLayer = RequiredLayer("Ignore Raycast");

        const auto of = LayerMask::Of;
        const LayerMask vehicles = of(RequiredLayer("Hitbox - Vehicle"));
        const LayerMask friends =
            of(RequiredLayer("Hitbox - FriendlySmallHumanoid")) | of(RequiredLayer("Hitbox - FriendlyVehicle"));
        s_iStaticEnvLayers = of(s_iDefaultLayer);
        s_iPlayerHitboxLayers = of(s_iPlayerLayer);
        s_iNPCHitboxLayers = of(RequiredLayer("Hitbox - SmallHumanoid"));
        s_iHUDLayers = of(s_iHUDLayer);
        s_iEnemyShotLayers = s_iStaticEnvLayers | s_iNPCHitboxLayers | vehicles;
        s_iAimingLayers = s_iPlayerShotLayers = s_iEnemyShotLayers | of(s_iSceneryLayer);
        s_iNPCKnightShotLayers = s_iStaticEnvLayers | vehicles | s_iPlayerHitboxLayers | of(s_iSceneryLayer);
        s_iFriendlyLayer = s_iStaticEnvLayers | of(s_iShieldLayer) | s_iPlayerHitboxLayers | friends;
        s_iFriendlyAndEnemyLayers = s_iFriendlyLayer | s_iNPCHitboxLayers | vehicles;
        s_i3DRenderLayers =
            s_iFriendlyAndEnemyLayers | of(s_iSceneryLayer) | of(s_iCorpseLayer) | of(s_iIgnoreRaycastLayer);
    }

    bool s_bInitialised = false;
    int s_iDefaultLayer = 0, s_iCorpseLayer = 0, s_iShieldLayer = 0, s_iPlayerLayer = 0, s_iHUDLayer = 0;
    int s_iWeaponSelectLayer = 0, s_iSceneryLayer = 0, s_iIgnoreRaycastLayer = 0;
    LayerMask s_iAimingLayers, s_iPlayerShotLayers, s_iEnemyShotLayers, s_iNPCKnightShotLayers;
    LayerMask s_iPlayerHitboxLayers, s_iNPCHitboxLayers, s_iStaticEnvLayers, s_iHUDLayers;
    LayerMask s_iFriendlyLayer, s_iFriendlyAndEnemyLayers, s_i3DRenderLayers;
};

const GameLayers& FilledLayers() {
    auto& layers = PerRun<GameLayers>();
    if (!layers.s_bInitialised) layers.Fill();
    return layers;
}

}  // namespace

void LayerHelper::InitIfNeeded() { FilledLayers(); }

LayerMask LayerHelper::GetLayerMaskForAttack(AttackSource source) {
    if (source == AttackSource::Player) return PlayerShotLayerMask();
    return source == AttackSource::NPCKnight ? NPCKnighEnemyShotLayer() : EnemyShotLayerMask();
}

LayerMask LayerHelper::EnemyShotLayerMask() { return FilledLayers().s_iEnemyShotLayers; }
LayerMask LayerHelper::NPCKnighEnemyShotLayer() { return FilledLayers().s_iNPCKnightShotLayers; }
LayerMask LayerHelper::PlayerShotLayerMask() { return FilledLayers().s_iPlayerShotLayers; }
LayerMask LayerHelper::AimingLayerMask() { return FilledLayers().s_iAimingLayers; }
LayerMask LayerHelper::PlayerHitboxLayerMask() { return FilledLayers().s_iPlayerHitboxLayers; }
LayerMask LayerHelper::NPCHitboxLayerMask() { return FilledLayers().s_iNPCHitboxLayers; }
LayerMask LayerHelper::StaticEnvLayerMask() { return FilledLayers().s_iStaticEnvLayers; }
LayerMask LayerHelper::HUDLayerMask() { return FilledLayers().s_iHUDLayers; }
LayerMask LayerHelper::FriendlyShotMask() { return FilledLayers().s_iFriendlyLayer; }
LayerMask LayerHelper::FriendlyAndEnemyShotMask() { return FilledLayers().s_iFriendlyAndEnemyLayers; }
LayerMask LayerHelper::MainCameraRenderMask() { return FilledLayers().s_i3DRenderLayers; }
int LayerHelper::GetSceneryLayer() { return FilledLayers().s_iSceneryLayer; }
int LayerHelper::GetIgnoreRaycastLayer() { return FilledLayers().s_iIgnoreRaycastLayer; }

int LayerHelper::GetCorpseLayer() { return PerRun<GameLayers>().s_iCorpseLayer; }
int LayerHelper::GetShieldLayer() { return PerRun<GameLayers>().s_iShieldLayer; }
int LayerHelper::GetPlayerLayer() { return PerRun<GameLayers>().s_iPlayerLayer; }
int LayerHelper::GetHUDLayer() { return PerRun<GameLayers>().s_iHUDLayer; }
int LayerHelper::GetDefaultLayer() { return PerRun<GameLayers>().s_iDefaultLayer; }
int LayerHelper::GetWeaponSelectLayer() { return PerRun<GameLayers>().s_iWeaponSelectLayer; }
