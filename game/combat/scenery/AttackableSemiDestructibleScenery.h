#pragma once

#include <string>
#include <vector>

#include "game/combat/AttackableObject.h"

class BoxCollider;
class MeshCollider;

// One block of a wall. Shots hit its mesh collider; once it is loose it falls on its box collider, and clatters.
class SceneryChunk final : public Component {
public:
    static void Describe(Fields<SceneryChunk>& f);

    void OnContact(const Contact& contact) override;

    Vec3 m_intialPos;
    Quat m_intialRot;
    Vec3 m_intialScale;
    Ref<Renderer> m_renderer;
    Ref<BoxCollider> m_physicsCollider;
    Ref<MeshCollider> m_bulletCollider;
    std::string m_collisionAudioID;
    bool m_indestructible = false;
    bool m_detached = false;
    bool m_destroyed = false;
    float m_timeToLive = 0;  // seconds, once it is loose
    int m_colCount = 0;
    float m_firstMagnitude = 0;  // metres per second
};

// A wall that loses the blocks that are hit, whoever hits them.
class AttackableSemiDestructibleScenery final : public AttackableObject {
public:
    static void Describe(Fields<AttackableSemiDestructibleScenery>& f);

    void OnAttacked(AttackInfo& attack) override;
    void FindChunks();
    void SetChunked(bool chunked);  // shows the blocks in place of the whole model
    void InitChunks();
    void HideAllChunks();
    void DestroyChunk(SceneryChunk& chunk, Vec3 impactDirection);
    // Gives a model in blocks its layers, colliders and bodies. False without the two models.
    bool DoAutomatedSetup();

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

    Ref<SceneObject> m_fullMesh;
    Ref<SceneObject> m_chunksParent;  // its children are the blocks
    std::vector<Ref<SceneObject>> m_indestructibleChunks;
    Ref<SceneObject> m_chunkExplosionTemplate;  // may be none
    bool m_automatedSetup = false;              // DoAutomatedSetup when it starts, so that blocks need only a mesh
    bool m_usePhysics = true;                   // for that: or else blocks vanish when they are hit
    bool m_dissolveChunks = true;
    float m_chunkTimeToLive = 2.5f;  // seconds, give or take a quarter
    std::string m_impactAudioID;

private:
    void BreakChunks(const AttackInfo& attack);
    void Wither(SceneryChunk& chunk, float dt) const;

    std::vector<Ref<SceneryChunk>> m_chunkList;
    bool m_chunked = false;
    bool m_finished = false;
};
