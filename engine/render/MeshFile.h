#pragma once

#include <memory>
#include <string>

class Mesh;
struct AssetFile;
struct MeshData;

// ".mesh": the triangles of one sub-mesh as they lie in memory. Tools write these when the game is built, so the form
// need not hold from one version to the next.
namespace MeshFile {

std::string Encode(const MeshData& data);
std::shared_ptr<Mesh> Read(const AssetFile& file);

}  // namespace MeshFile
