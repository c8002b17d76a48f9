/*
 * Turns the triangles around one grid square into the path finder's tile data, with Recast working
 * out the geometry and Detour the packing. Bake runs the stages in a fixed order: FindFloors
 * voxelises the triangles and keeps the floor a walker fits on, regions, outlines, polygons and
 * sampled heights follow, and Pack writes the result as bytes. Later stages read what earlier ones
 * filled in, so the first failure ends the chain with an empty result. Nothing is kept between
 * calls.
 */
#include "engine/navigation/TileBaker.h"

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <memory>
#include <numeric>

namespace TileBaker {
namespace {

constexpr float kCellSize = 0.25f;     // metres
constexpr float kCellHeight = 0.1f;    // metres
constexpr float kWalkerRadius = 0.5f;  // metres
constexpr float kWalkerClimb = 0.5f;   // metres
constexpr float kSteepestSlope = 45;   // degrees

// Rounds to the nearest cell, as a division such as 2 / 0.1f may come out just under 20 and would
// be cut to 19. Holds only for lengths that are not negative.
constexpr int Cells(float metres, float cell) { return static_cast<int>(metres / cell + 0.5f); }
constexpr int kBorderCells = Cells(kBorder, kCellSize);
// 32 m are 128 cells, and 5 border cells on either side make 138.
constexpr int kSideCells = Cells(kTileSize, kCellSize) + 2 * kBorderCells;
constexpr int kHeightCells = Cells(kWalkerHeight, kCellHeight);
constexpr int kClimbCells = Cells(kWalkerClimb, kCellHeight);

// Both region limits count cells of area: 16 cells are 1 square metre, 400 are 25.
constexpr int kSmallestIslandCells = 16;
constexpr int kMergedRegionCells = 400;
constexpr float kOutlineErrorCells = 1.3f;
constexpr int kLongestEdgeCells = 48;
constexpr int kPolygonCorners = 6;
constexpr float kHeightSampleSpacing = 1.5f;  // metres

template <class T>
std::unique_ptr<T, void (*)(T*)> Own(T* made, void (*free)(T*)) {
    return {made, free};
}

bool FindFloors(rcContext& context, const Bounds& box, std::span<const Vec3> corners, rcCompactHeightfield& floors) {
    // Only x and z grow. The ledge filter and the erosion treat the field's rim as an edge, and
    // the border keeps that rim outside the tile itself.
    const Vec3 min = box.Min() - Vec3(kBorder, 0, kBorder);
    const Vec3 max = box.Max() + Vec3(kBorder, 0, kBorder);
    const auto solids = Own(rcAllocHeightfield(), rcFreeHeightField);
    if (!rcCreateHeightfield(&context, *solids, kSideCells, kSideCells, &min.x, &max.x, kCellSize, kCellHeight))
        return false;

    const int cornerCount = static_cast<int>(corners.size());
    const int triangleCount = cornerCount / 3;
    std::vector<int> indices(corners.size());
    std::iota(indices.begin(), indices.end(), 0);
    // Zero means unwalkable to Recast, and the marking only sets triangles that are flat enough.
    // Steep ones are still rasterised, so they block the way.
    std::vector<unsigned char> walkable(triangleCount);
    rcMarkWalkableTriangles(&context, kSteepestSlope, &corners[0].x, cornerCount, indices.data(), triangleCount,
                            walkable.data());
    if (!rcRasterizeTriangles(&context, &corners[0].x, walkable.data(), triangleCount, *solids, kClimbCells))
        return false;

    // The first filter can make spans walkable while the other two only take them away, so it has
    // to run before them.
    rcFilterLowHangingWalkableObstacles(&context, kClimbCells, *solids);
    rcFilterLedgeSpans(&context, kHeightCells, kClimbCells, *solids);
    rcFilterWalkableLowHeightSpans(&context, kHeightCells, *solids);
    return rcBuildCompactHeightfield(&context, kHeightCells, kClimbCells, *solids, floors) &&
           rcErodeWalkableArea(&context, Cells(kWalkerRadius, kCellSize), floors);
}

std::vector<unsigned char> Pack(int x, int z, const rcPolyMesh& polygons, const rcPolyMeshDetail& heights) {
    // Detour's query filters pass over a polygon that has no flag set, so each one gets a flag.
    const std::vector<unsigned short> flags(polygons.npolys, 1);
    dtNavMeshCreateParams tile{};
    tile.verts = polygons.verts;
    tile.vertCount = polygons.nverts;
    tile.polys = polygons.polys;
    tile.polyFlags = flags.data();
    tile.polyAreas = polygons.areas;
    tile.polyCount = polygons.npolys;
    tile.nvp = polygons.nvp;
    tile.detailMeshes = heights.meshes;
    tile.detailVerts = heights.verts;
    tile.detailVertsCount = heights.nverts;
    tile.detailTris = heights.tris;
    tile.detailTriCount = heights.ntris;
    tile.tileX = x;
    tile.tileY = z;
    // Recast took the border off these bounds when it traced the outlines, so they span the tile's
    // own square.
    rcVcopy(tile.bmin, polygons.bmin);
    rcVcopy(tile.bmax, polygons.bmax);
    tile.walkableHeight = kWalkerHeight;
    tile.walkableRadius = kWalkerRadius;
    tile.walkableClimb = kWalkerClimb;
    tile.cs = kCellSize;
    tile.ch = kCellHeight;

    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&tile, &data, &size)) return {};
    // The buffer comes from Detour's allocator, so it is copied out and given back through dtFree.
    std::vector<unsigned char> bytes(data, data + size);
    dtFree(data);
    return bytes;
}

}  // namespace

std::vector<unsigned char> Bake(int x, int z, const Bounds& box, std::span<const Vec3> corners) {
    rcContext context(/*state=*/false);
    const auto floors = Own(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    const auto outlines = Own(rcAllocContourSet(), rcFreeContourSet);
    const auto polygons = Own(rcAllocPolyMesh(), rcFreePolyMesh);
    const auto heights = Own(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
    // The check for corners comes first because FindFloors takes the address of the first one. A
    // tile without outlines ends here too.
    const bool built =
        !corners.empty() && FindFloors(context, box, corners, *floors) && rcBuildDistanceField(&context, *floors) &&
        rcBuildRegions(&context, *floors, kBorderCells, kSmallestIslandCells, kMergedRegionCells) &&
        rcBuildContours(&context, *floors, kOutlineErrorCells, kLongestEdgeCells, *outlines) && outlines->nconts > 0 &&
        rcBuildPolyMesh(&context, *outlines, kPolygonCorners, *polygons) &&
        rcBuildPolyMeshDetail(&context, *polygons, *floors, kHeightSampleSpacing, 2 * kCellHeight, *heights);
    return built ? Pack(x, z, *polygons, *heights) : std::vector<unsigned char>();
}

}  // namespace TileBaker
