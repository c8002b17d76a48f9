/*
 * Keeps a Detour mesh in square tiles and bakes again those that a new or removed area touches.
 * Areas mark tiles as stale, BeginBaking gathers their triangles and starts a background task, and
 * TakeBakedTiles puts the results into the mesh. One task runs at a time; tiles that turn stale
 * meanwhile wait for the next. The task works on data handed to it, so the scene and the mesh are
 * used on the calling side alone.
 */
#include "engine/navigation/NavigationMesh.h"

#include <fmt/format.h>
#include <recastnavigation/DetourNavMesh.h>

#include <algorithm>
#include <glm/gtc/type_ptr.hpp>
#include <span>
#include <utility>

#include "engine/core/Background.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationArea.h"
#include "engine/navigation/TileBaker.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderShape.h"
#include "engine/physics/Physics.h"
#include "engine/render/DebugDraw.h"
#include "engine/scene/SceneObject.h"

namespace {

// Together they fill the 22 bits by which the path finder numbers polygons.
constexpr int kMostTiles = 1 << 11;
constexpr int kMostPolygonsInTile = 1 << 11;

constexpr Vec3 kTileMargin{TileBaker::kBorder, 0, TileBaker::kBorder};

// Rounds down rather than towards zero, so that half a tile below zero lies in tile -1 and not in
// 0.
int TileAt(float coordinate) { return Math::FloorToInt(coordinate / TileBaker::kTileSize); }

bool CanBeBaked(const Bounds& bounds) {
    // The 2 allows for partly covered tiles at both ends. An area of 40 by 40 tiles counts as 42 *
    // 42 = 1764 and passes; 44 by 44 counts as 2116 and does not.
    const Vec3 tiles = bounds.Size() / TileBaker::kTileSize + 2.f;
    return IsWithinReach(bounds.Min()) && IsWithinReach(bounds.Max()) && tiles.x * tiles.z <= kMostTiles;
}

}  // namespace

NavigationMesh::NavigationMesh() : m_polygons(std::make_unique<dtNavMesh>()) {
    const dtNavMeshParams grid{.tileWidth = TileBaker::kTileSize,
                               .tileHeight = TileBaker::kTileSize,
                               .maxTiles = kMostTiles,
                               .maxPolys = kMostPolygonsInTile};
    m_polygons->init(&grid);
}

NavigationMesh::~NavigationMesh() = default;

// Has no baked box yet, which is how BakeChanges recognises a new area.
void NavigationMesh::Add(NavigationArea& area) { m_areas.push_back({&area}); }

void NavigationMesh::Remove(const NavigationArea& area) {
    const auto found = std::ranges::find_if(m_areas, [&area](const Area& entry) { return entry.area == &area; });
    // An area that was too large to bake has already been dropped from the list.
    if (found == m_areas.end()) return;
    // Uses the box from the time of baking, since the area may have moved from the tiles it
    // filled.
    if (found->baked) MarkStale(*found->baked);
    m_areas.erase(found);
}

bool NavigationMesh::AreApart(Vec3 a, Vec3 b) const {
    const auto isInAnArea = [this](Vec3 point) {
        return std::ranges::any_of(m_areas,
                                   [point](const Area& area) { return area.baked && area.baked->Contains(point); });
    };
    if (!isInAnArea(a) || !isInAnArea(b)) return false;

    // A box round the areas that are joined to a's, which grows until no more meet it.
    Bounds joined{a, Vec3(0)};
    // As many rounds as areas are enough, as each useful round joins at least one more. A chain of
    // three that is listed from its far end takes all three. The box may cover gaps between areas,
    // which errs towards not apart.
    for (size_t round = 0; round < m_areas.size() && !joined.Contains(b); ++round)
        for (const Area& area : m_areas)
            if (area.baked && area.baked->Intersects(joined)) joined.Encapsulate(*area.baked);
    return !joined.Contains(b);
}

void NavigationMesh::BakeChanges() {
    std::erase_if(m_areas, [](const Area& entry) {
        if (entry.baked || CanBeBaked(entry.area->WorldBounds())) return false;
        const SceneObject& object = entry.area->Object();
        Log::Slip(object.AuthoredAt(), fmt::format("{}: the navigation area is too large to bake", object.Name()));
        return true;
    });
    for (Area& entry : m_areas)
        if (!entry.baked) MarkStale(entry.baked.emplace(entry.area->WorldBounds()));

    // Taking the result of an unfinished task would block, so it is asked first whether it is due.
    // Taking it leaves the future invalid, and the next task can start at once.
    if (m_baking.valid() && Background::IsDue(m_baking)) TakeBakedTiles();
    if (!m_baking.valid()) BeginBaking();
}

bool NavigationMesh::IsBaking() const {
    return m_baking.valid() || !m_stale.empty() ||
           !std::ranges::all_of(m_areas, [](auto& area) { return !!area.baked; });
}

void NavigationMesh::FinishBaking() {
    // Ends when BeginBaking finds nothing stale and so leaves the future invalid.
    while (m_baking.valid()) {
        TakeBakedTiles();
        BeginBaking();
    }
}

// A whole level's tiles are due at once, and none depends on another.
void NavigationMesh::BeginBaking() {
    if (m_stale.empty()) return;
    // Shared by all tiles of this batch, so a collider that spans many of them gives its triangles
    // once.
    TrianglesOf known;
    std::vector<TileWork> work;
    work.reserve(m_stale.size());
    for (const Tile& tile : std::exchange(m_stale, {})) work.push_back(Survey(tile, known));
    // Each call writes to its own element of `work`, so they need no lock. A tile without a box
    // keeps empty data, which makes Replace just remove the old one.
    m_baking = std::async(std::launch::async, [work = std::move(work)]() mutable {
        Background::SideBySide(work.size(), [&](size_t i) {
            if (auto& [tile, box, corners, data] = work[i]; box)
                data = TileBaker::Bake(tile.first, tile.second, *box, corners);
        });
        return std::move(work);
    });
}

void NavigationMesh::TakeBakedTiles() {
    for (TileWork& done : m_baking.get()) Replace(done.tile, std::move(done.data));
}

Vec3 NavigationMesh::OnGround(Vec3 point) const {
    constexpr float kSearched = 0.6f;  // metres up and down
    // The ray starts 0.6 metres above the point and runs 1.2 metres down. If it meets no ground,
    // the point stays as it is.
    for (const RayHit& hit : Physics::RaycastAll({point + Math::kUp * kSearched, -Math::kUp}, 2 * kSearched))
        if (IsGround(*hit.collider)) return hit.point;
    return point;
}

void NavigationMesh::Draw() const {
    constexpr Color kEdge = Color::FromRgb(0x3ad6ff), kSeam = kEdge.WithAlpha(0.25f);
    for (const auto& [place, data] : m_tiles) {
        const dtMeshTile* tile = m_polygons->getTileAt(place.first, place.second, 0);
        for (const dtPoly& polygon : std::span(tile->polys, tile->header->polyCount)) {
            const auto corner = [&](int i) {
                return glm::make_vec3(&tile->verts[3 * polygon.verts[i % polygon.vertCount]]);
            };
            // An edge with a neighbour is a seam within the walkable ground; one without is its
            // rim.
            for (int i = 0; i < polygon.vertCount; ++i)
                DebugDraw::Line(corner(i), corner(i + 1), polygon.neis[i] ? kSeam : kEdge);
        }
    }
}

void NavigationMesh::MarkStale(const Bounds& bounds) {
    // Baking a tile looks past its edge by this margin, so neighbours that close are out of date
    // as well.
    const Vec3 min = bounds.Min() - kTileMargin, max = bounds.Max() + kTileMargin;
    for (int x = TileAt(min.x); x <= TileAt(max.x); ++x)
        for (int z = TileAt(min.z); z <= TileAt(max.z); ++z) m_stale.insert({x, z});
}

// Gathers what the baking of one tile needs. Each area must have its baked box by now, which
// BakeChanges sees to.
NavigationMesh::TileWork NavigationMesh::Survey(Tile tile, TrianglesOf& known) const {
    const auto [x, z] = tile;
    const Vec3 min = Vec3(x, 0, z) * TileBaker::kTileSize;
    const Vec3 max = Vec3(x + 1, 0, z + 1) * TileBaker::kTileSize;
    std::optional<Bounds> box;
    for (const Area& entry : m_areas) {
        // The tile's square at the height of this area. Areas above each other stretch the box
        // over both.
        const Bounds column =
            Bounds::FromMinMax({min.x, entry.baked->Min().y, min.z}, {max.x, entry.baked->Max().y, max.z});
        if (!column.Intersects(*entry.baked)) continue;
        if (!box) box = column;
        box->Encapsulate(column);
    }
    if (!box) return {tile, {}, {}, {}};

    std::vector<Vec3> corners;
    // Ground just outside the tile is included, so that its edge is baked with knowledge of what
    // lies beyond.
    const Bounds reach{box->center, box->extents + kTileMargin};
    for (const Collider* collider : Physics::CollidersNear(reach)) {
        if (!IsGround(*collider)) continue;
        std::vector<Vec3>& triangles = known[collider];
        if (triangles.empty()) triangles = collider->Shape().Triangles();
        for (auto corner = triangles.begin(); corner != triangles.end(); corner += 3) {
            const Vec3 low = glm::min(glm::min(corner[0], corner[1]), corner[2]);
            const Vec3 high = glm::max(glm::max(corner[0], corner[1]), corner[2]);
            // Tests the triangle's box, not the triangle itself, so some that merely pass close by
            // are kept too.
            if (reach.Intersects(Bounds::FromMinMax(low, high))) corners.insert(corners.end(), corner, corner + 3);
        }
    }
    return {tile, box, std::move(corners), {}};
}

void NavigationMesh::Replace(Tile tile, std::vector<unsigned char> data) {
    const auto [x, z] = tile;
    // Must come before the erase: Detour does not own the tile's bytes but points into the vector
    // in m_tiles.
    if (const dtTileRef old = m_polygons->getTileRefAt(x, z, 0)) m_polygons->removeTile(old, nullptr, nullptr);
    m_tiles.erase(tile);
    if (data.empty()) return;
    const bool fits = reinterpret_cast<const dtMeshHeader*>(data.data())->polyCount <= kMostPolygonsInTile;
    if (!fits || dtStatusFailed(m_polygons->addTile(data.data(), static_cast<int>(data.size()), 0, 0, nullptr)))
        return Log::Warning(fmt::format("The navigation mesh has no room for the ground at {} {}",
                                        x * TileBaker::kTileSize, z * TileBaker::kTileSize));
    // Moving a vector keeps its buffer in place, so the pointer given to addTile stays good.
    m_tiles[tile] = std::move(data);
}

bool NavigationMesh::IsGround(const Collider& collider) const {
    // What belongs to an agent is no ground, or agents would be lifted onto themselves and each
    // other.
    return !collider.Object().GetAbove<NavigationAgent>() &&
           std::ranges::any_of(m_areas, [&collider](const Area& entry) { return entry.area->IsMadeOf(collider); });
}
