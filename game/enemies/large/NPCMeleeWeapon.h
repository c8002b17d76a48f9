#pragma once

#include "engine/scene/Component.h"
#include "game/player/melee/ScrollingBlade.h"

class AttackableLargeEnemy;

// An enemy knight's blade, which is drawn for as long as a duel is on offer or under way.
class NPCMeleeWeapon final : public Component {
public:
    static void Describe(Fields<NPCMeleeWeapon>& f);

    // For a knight that is dressed, whose blade or fist is not in its template. Any may be missing.
    void SetWeapon(SceneObject* sheathed, SceneObject* drawn, Renderer* scrollingBlade);

    void OnFrame(float dt) override;

private:
    Ref<AttackableLargeEnemy> m_largeEnemy;
    Ref<SceneObject> m_InactiveObject, m_ActiveObject;
    Ref<Renderer> m_UVScrollingBlade;
    float m_UVScrollRate = 2;  // texture lengths per second

    ScrollingBlade m_vUVScroll;
};
