/*
 * Times 10000 raycasts against a random field of boxes, spheres, capsules and meshes. The field is
 * built and stepped before the loop, and nothing moves while the rays are cast, so only the
 * queries are measured.
 */
#include <benchmark/benchmark.h>

#include "engine/core/SharedRandom.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"
#include "tests/support/TestWorld.h"

namespace {

constexpr Vec3 kBattlefield{100, 10, 100};  // half its size

// A wavy sheet of 32 by 16 quads, two triangles each, which spans -2 to 2 in x and z before
// scaling.
std::shared_ptr<Mesh> HillOf1024Triangles() {
    const auto at = [](int x, int z) {
        return Vertex{{x / 8.f - 2, std::sin(x * 0.3f) * std::cos(z * 0.4f), z / 4.f - 2}};
    };
    MeshData data;
    for (int x = 0; x < 32; ++x)
        for (int z = 0; z < 16; ++z) data.AddQuad(at(x, z), at(x, z + 1), at(x + 1, z + 1), at(x + 1, z));
    return std::make_shared<Mesh>(std::move(data));
}

void TenThousandRaysAgainst500Colliders(benchmark::State& state) {
    TestWorld world;
    const std::shared_ptr<Mesh> hill = HillOf1024Triangles();
    for (int i = 0; i < 500; ++i) {
        SceneObject& object = SceneObject::Create("Target");
        object.SetPlace(SharedRandom::InsideSphere() * kBattlefield, SharedRandom::Rotation());
        object.SetLocalScale(Vec3(SharedRandom::Range(1.f, 4.f)));
        // Spreads the shapes evenly over layers 0 to 3, 125 objects on each. The rays below leave
        // out layer 3, so 375 targets remain and the filter is part of the cost.
        object.SetLayer(i % 4);
        if (i < 200) {
            object.Add<BoxCollider>();
        } else if (i < 350) {
            object.Add<SphereCollider>();
        } else if (i < 450) {
            object.Add<CapsuleCollider>();
        } else {
            object.Add<MeshCollider>().SetMesh(hill);
        }
    }
    world.Step(5);

    std::vector<Ray> rays(10000);
    // Stretching the directions like the field makes them flat, so rays run along the ground
    // rather than straight out of it.
    for (Ray& ray : rays) ray = {SharedRandom::InsideSphere() * kBattlefield, SharedRandom::OnSphere() * kBattlefield};
    for (auto _ : state) {
        int hits = 0;
        for (const Ray& ray : rays) hits += Physics::Raycast(ray, kEndlessRay, ~LayerMask::Of(3)).has_value();
        state.counters["hits"] = hits;
    }
}
BENCHMARK(TenThousandRaysAgainst500Colliders)->Unit(benchmark::kMillisecond);

}  // namespace
