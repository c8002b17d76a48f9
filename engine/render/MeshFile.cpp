#include "engine/render/MeshFile.h"

#include <cstring>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/Mesh.h"

namespace {

struct MeshFileHeader {
    uint32_t vertexSize = sizeof(Vertex);
    uint32_t vertexCount = 0;
    uint32_t indexCount = 0;

    size_t VertexBytes() const { return vertexCount * sizeof(Vertex); }
    size_t IndexBytes() const { return indexCount * sizeof(uint32_t); }
};

}  // namespace

std::string MeshFile::Encode(const MeshData& data) {
    const MeshFileHeader header{.vertexCount = static_cast<uint32_t>(data.vertices.size()),
                                .indexCount = static_cast<uint32_t>(data.indices.size())};
    return std::string(reinterpret_cast<const char*>(&header), sizeof header)
        .append(reinterpret_cast<const char*>(data.vertices.data()), header.VertexBytes())
        .append(reinterpret_cast<const char*>(data.indices.data()), header.IndexBytes());
}

std::shared_ptr<Mesh> MeshFile::Read(const AssetFile& file) {
    const std::optional<std::string> bytes = file.ReadBytes();
    if (!bytes) return nullptr;
    MeshFileHeader header;
    if (bytes->size() >= sizeof header) std::memcpy(&header, bytes->data(), sizeof header);
    if (header.vertexSize != sizeof(Vertex) ||
        bytes->size() != sizeof header + header.VertexBytes() + header.IndexBytes()) {
        Log::Error(file.fileName + ": not a mesh of this build");
        return nullptr;
    }

    MeshData data;
    data.vertices.resize(header.vertexCount);
    data.indices.resize(header.indexCount);
    bytes->copy(reinterpret_cast<char*>(data.vertices.data()), header.VertexBytes(), sizeof header);
    bytes->copy(reinterpret_cast<char*>(data.indices.data()), header.IndexBytes(),
                sizeof header + header.VertexBytes());
    return std::make_shared<Mesh>(std::move(data));
}
