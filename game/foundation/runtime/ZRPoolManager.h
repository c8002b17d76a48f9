#pragma once

#include <memory>

#include "engine/core/Signal.h"
#include "engine/math/Math.h"

class SceneObject;
class ZRPool;

// Hands out and takes back the short-lived objects of a scene, one pool for each template. The front end and each
// mission call Init when their scene starts and Flush when it ends.
class ZRPoolManager {
public:
    // Objects in use are gathered under one root for each kind.
    enum class EObjectType { Attackable, Projectile, FX, Count };

    static void Init();
    static void Flush();  // destroys all pooled objects under its root, free or in use

    static std::shared_ptr<ZRPool> GetPool(const SceneObject& source);
    static void InitPool(const SceneObject& source, int iCount);  // until that many are free
    static void RemovePool(const SceneObject& source);

    // The instance is active, placed with its local values kept, and has had OnAllocFromPool.
    static SceneObject& AllocFromPool(const SceneObject& source);
    static SceneObject& AllocFromPool(const SceneObject& source, EObjectType kind);
    static SceneObject& AllocFromPool(const SceneObject& source, SceneObject* parent, Vec3 localPosition,
                                      Quat localRotation);
    static SceneObject& AllocFromPool(const SceneObject& source, EObjectType kind, Vec3 position, Quat orientation);
    static SceneObject& AllocExplosionDebisWithCustomAdditionalVelocityFromPool(const SceneObject& source,
                                                                                EObjectType kind, Vec3 velocity,
                                                                                Vec3 position, Quat orientation);

    static void ReturnToPool(SceneObject& instance);  // destroys one that has no ZRPoolable

    static Signal<const SceneObject&>& OnRanDry();  // a copy of that template has to be made on the spot

    static bool& s_bObjectPoolingEnabled();  // off: nothing is made ahead, and what comes back is destroyed
};
