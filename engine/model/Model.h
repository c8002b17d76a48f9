#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"

class Mesh;
class Template;
struct AssetFile;

// A figure, a weapon or a place, built from the shapes that a ".model" file lists (docs/models.md). The file also loads
// as a Template of its joints, as one Mesh, and, as "path#Joint", as the Mesh of one joint.
class Model final : public Asset {
public:
    using AssetKind = Model;
    static std::shared_ptr<Model> Read(const AssetFile& file);  // on any thread

    struct Joint {
        std::string name;
        int parent = -1;
        Vec3 position;  // against its parent
        Quat rotation;
        Mat4 toModel;
        std::shared_ptr<Mesh> mesh;          // none for a bare joint
        std::vector<std::string> materials;  // the path of one for each sub-mesh, in the order of their first use
    };

    const Joint* FindJoint(std::string_view name) const;
    std::shared_ptr<Template> MakeTemplate() const;
    std::shared_ptr<Mesh> MakeWholeMesh() const;  // at rest, with a sub-mesh for each of `materials`

    std::vector<Joint> joints;  // the root first, parents before their children
    std::vector<std::string> materials;
};
