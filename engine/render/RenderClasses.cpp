#include "engine/assets/ReadAhead.h"
#include "engine/data/ClassRegistry.h"
#include "engine/render/BakedLight.h"
#include "engine/render/BloomEffect.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshFile.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "engine/render/WarmUp.h"

namespace {

// A ".glsl" file means something only in the shaders that include it.
struct ShaderInclude final : Asset {};

std::shared_ptr<Texture> ReadPicture(const AssetFile& file) {
    const std::optional<std::string> bytes = file.ReadBytes();
    if (!bytes) return nullptr;
    std::shared_ptr<Texture> texture = Texture::Decode(*bytes);
    if (!texture) return Log::Error(file.fileName + ": not a picture that can be read"), nullptr;
    texture->sampling = {.wrap = TextureWrap::Repeat, .mipmaps = true};
    return texture;
}

}  // namespace

void RegisterRenderClasses() {
    ClassRegistry::Add<BloomEffect>();
    ClassRegistry::Add<Camera>();
    ClassRegistry::Add<Environment>();
    ClassRegistry::Add<Light>();
    ClassRegistry::Add<LightProbeGroup>();
    ClassRegistry::Add<MeshRenderer>();

    Assets::AddLoader<Material>(".material", Material::Read);
    Assets::AddLoader<Mesh>(".mesh", MeshFile::Read);
    Assets::AddLoader<Mesh>(".shape", ReadShape);
    Assets::AddLoader<Shader>(".shader", Shader::Read);
    Assets::AddLoader<ShaderInclude>(".glsl", [](const AssetFile&) { return std::make_shared<ShaderInclude>(); });
    Assets::AddLoader<Texture>(".png", ReadPicture);
    Assets::AddLoader<Texture>(".jpg", ReadPicture);
    Assets::AddLoader<WarmUp>(".warmup", WarmUp::Read);
    for (const char* extension : {".png", ".jpg"}) ReadAhead::Allow<Texture>(extension);
    ReadAhead::Allow<Mesh>(".mesh");
}
