#include "engine/model/Model.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"

const Model::Joint* Model::FindJoint(std::string_view name) const {
    const auto joint = std::ranges::find(joints, name, &Joint::name);
    return joint == joints.end() ? nullptr : &*joint;
}

std::shared_ptr<Template> Model::MakeTemplate() const {
    auto made = std::make_shared<Template>(joints.front().name);
    std::vector<SceneObject*> objects;
    for (const Joint& joint : joints) {
        SceneObject& object = joint.parent < 0 ? made->Root() : SceneObject::Create(joint.name, objects[joint.parent]);
        objects.push_back(&object);
        object.SetLocalPosition(joint.position);
        object.SetLocalRotation(joint.rotation);
        if (!joint.mesh) continue;
        Renderer::Materials found;
        for (const std::string& path : joint.materials) found.push_back(Material::Find(path));
        object.Add<MeshRenderer>([&](MeshRenderer& renderer) {
            renderer.SetMesh(joint.mesh);
            renderer.SetMaterials(found);
        });
    }
    return made;
}

std::shared_ptr<Mesh> Model::MakeWholeMesh() const {
    if (joints.size() == 1 && joints[0].mesh) return std::make_shared<Mesh>(*joints[0].mesh);  // shares its geometry

    MeshData whole;
    std::vector<std::vector<uint32_t>> indices(materials.size());
    for (const Joint& joint : joints) {
        if (!joint.mesh) continue;
        const MeshData& part = joint.mesh->Data();
        const size_t first = whole.indices.size();
        whole.Append(part, joint.toModel);
        for (size_t i = 0; i < joint.materials.size(); ++i) {
            auto& list = indices[std::ranges::find(materials, joint.materials[i]) - materials.begin()];
            const auto begin = whole.indices.begin() + static_cast<ptrdiff_t>(first + part.subMeshes[i].firstIndex);
            list.insert(list.end(), begin, begin + part.subMeshes[i].indexCount);
        }
    }
    whole.indices.clear();
    for (const auto& list : indices) {
        whole.indices.insert(whole.indices.end(), list.begin(), list.end());
        whole.EndSubMesh();
    }
    return std::make_shared<Mesh>(std::move(whole));
}
