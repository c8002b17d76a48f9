#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

class Collider;
class Material;

// One kind of mark.
struct DecalType {
    static void Describe(Fields<DecalType>& f);

    std::string Name;
    std::shared_ptr<Material> Mtl;
    float U0 = 0, U1 = 1, V0 = 0, V1 = 1;  // its rectangle in that material's atlas
    float Width = 1, Height = 1;           // metres
    float SizeVariance = 0;                // the share by which one may be larger or smaller
    float Lifetime = 5;                    // seconds, give or take a quarter
    bool FadeIn = false;
};

struct DecalInstance {
    const DecalType* decalType = nullptr;
    std::array<Vec3, 4> avCorners;
    float fSpawnTime = 0;  // on the manager's clock, both
    float fDespawnTime = 0;
};

// The marks of one material, the oldest first.
struct DecalInstanceList {
    std::shared_ptr<Material> m_Mtl;
    std::vector<DecalInstance> m_Instances;
};

// Lays bullet holes, blood and scorch marks on the scenery. All are one mesh, which is built anew only when one comes
// or goes: their shader fades them by "_DecalTimer".
class DecalManager final : public Component {
public:
    static void Describe(Fields<DecalManager>& f);
    static DecalManager* GetInstance() { return s_Instance; }

    // False without a manager, for an unknown type, and where the mark would hang over an edge or a curve.
    static bool SpawnDecal(std::string_view typeName, Vec3 position, Vec3 normal, const Collider& collider);
    // On the first surface within `maxRange` metres against the normal.
    static bool SpawnDecal(std::string_view typeName, Vec3 position, Vec3 normal, float maxRange);
    int CountDecals(std::string_view typeName) const;

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

    std::vector<DecalType> DecalTypes;

private:
    bool CreateDecal(std::string_view typeName, Vec3 position, Vec3 normal, const Collider& collider);
    DecalInstanceList& ListOf(const DecalType& type);
    void RebuildMesh();

    static inline Ref<DecalManager> s_Instance;

    std::vector<DecalInstanceList> m_DecalLists;
    std::shared_ptr<Mesh> m_Mesh;
    MeshRecycler m_meshes;
    bool m_bDirty = false;
    float m_fDecalTimer = 0;  // seconds of play
};
