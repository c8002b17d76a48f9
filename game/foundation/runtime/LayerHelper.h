#pragma once

#include "engine/scene/Layers.h"
#include "game/combat/AttackSource.h"

// Which layers shots, aiming, the ground, the HUD and the main camera go by.
class LayerHelper {
public:
    static void InitIfNeeded();

    static LayerMask GetLayerMaskForAttack(AttackSource source);
    static LayerMask EnemyShotLayerMask();
    static LayerMask NPCKnighEnemyShotLayer();
    static LayerMask PlayerShotLayerMask();
    static LayerMask AimingLayerMask();
    static LayerMask PlayerHitboxLayerMask();
    static LayerMask NPCHitboxLayerMask();
    static LayerMask StaticEnvLayerMask();
    static LayerMask GetLayerMaskForEnemyShotLOSTest() { return StaticEnvLayerMask(); }
    static LayerMask TerrainAlignmentLayerMask() { return StaticEnvLayerMask(); }
    static LayerMask DecalLayerMask() { return StaticEnvLayerMask(); }
    static LayerMask HUDLayerMask();
    static LayerMask FriendlyShotMask();
    static LayerMask FriendlyAndEnemyShotMask();
    static LayerMask MainCameraRenderMask();
    static int GetSceneryLayer();
    static int GetIgnoreRaycastLayer();

    // These give 0 until one of the above has been called; start-up calls InitIfNeeded.
    static int GetCorpseLayer();
    static int GetShieldLayer();
    static int GetPlayerLayer();
    static int GetHUDLayer();
    static int GetDefaultLayer();
    static int GetWeaponSelectLayer();
};
