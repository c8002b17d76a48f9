#pragma once

#include <future>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Geometry.h"

class Collider;
class NavigationArea;
class dtNavMesh;

// The ground that agents can walk on: the tiles of one grid over the world that the areas touch.
class NavigationMesh {
public:
    NavigationMesh();
    ~NavigationMesh();

    void Add(NavigationArea& area);
    void Remove(const NavigationArea& area);
    // Baking goes on in the background until it is done or somebody needs the ground.
    void BakeChanges();
    bool IsBaking() const;
    void FinishBaking();

    bool AreApart(Vec3 a, Vec3 b) const;
    Vec3 OnGround(Vec3 point) const;  // the mesh only comes near the ground's height
    dtNavMesh& Polygons() const { return *m_polygons; }
    void Draw() const;

private:
    using Tile = std::pair<int, int>;  // x and z
    struct TileWork {
        Tile tile;
        std::optional<Bounds> box;  // none outside every area
        std::vector<Vec3> corners;
        std::vector<unsigned char> data;
    };
    using TrianglesOf = std::map<const Collider*, std::vector<Vec3>>;
    struct Area {
        Ref<NavigationArea> area;
        std::optional<Bounds> baked;
    };

    void MarkStale(const Bounds& bounds);
    TileWork Survey(Tile tile, TrianglesOf& known) const;
    void BeginBaking();
    void TakeBakedTiles();
    void Replace(Tile tile, std::vector<unsigned char> data);
    bool IsGround(const Collider& collider) const;

    std::vector<Area> m_areas;
    std::set<Tile> m_stale;
    std::future<std::vector<TileWork>> m_baking;
    std::map<Tile, std::vector<unsigned char>> m_tiles;  // m_polygons points into them
    std::unique_ptr<dtNavMesh> m_polygons;
};
