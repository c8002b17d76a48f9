#include <fmt/format.h>

#include "engine/assets/ReadAhead.h"
#include "engine/data/ClassRegistry.h"
#include "engine/model/Model.h"
#include "engine/model/ModelElement.h"
#include "engine/model/Turntable.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Template.h"

namespace {

std::shared_ptr<Asset> ReadModelText(const AssetFile& file) {
    auto text = std::make_shared<ModelText>();
    text->xml = file.ReadXml();
    return text->xml ? text : nullptr;
}

std::shared_ptr<Asset> ReadModelAsTemplate(const AssetFile& file) {
    const auto model = Assets::Load<Model>(file.path);
    return model ? model->MakeTemplate() : nullptr;
}

std::shared_ptr<Asset> ReadModelAsMesh(const AssetFile& file) {
    const auto model = Assets::Load<Model>(file.path);
    if (!model) return nullptr;
    if (file.part.empty()) return model->MakeWholeMesh();
    const Model::Joint* joint = model->FindJoint(file.part);
    if (joint && joint->mesh) return joint->mesh;
    Log::Error(fmt::format("{}: no joint with shapes is named {}", file.fileName, file.part));
    return nullptr;
}

}  // namespace

void RegisterModelClasses() {
    ClassRegistry::Add<Turntable>();
    Assets::AddLoader<Palette>(".palette", Palette::Read);
    Assets::AddLoader<ModelText>(".model", ReadModelText);
    Assets::AddLoader<Model>(".model", Model::Read);
    Assets::AddLoader<Template>(".model", ReadModelAsTemplate);
    Assets::AddLoader<Mesh>(".model", ReadModelAsMesh);
    ReadAhead::Allow<Model>(".model");
}
