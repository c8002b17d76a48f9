#include "engine/render/Material.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/data/XmlFile.h"
#include "engine/render/Shader.h"

namespace {

const ShaderName kMaterialColor = "_Color";
const ShaderName kMaterialTexture = "_MainTex";
const ShaderName kMaterialTiling = "_MainTex_ST";

Vec4 TilingOf(const Material& material) {
    const ShaderValues::Entry* entry = material.FindEntry(kMaterialTiling);
    return entry ? entry->vector : Vec4(1, 1, 0, 0);
}

void ReadMaterialAttribute(Material& material, const XmlFile& xml, pugi::xml_attribute attribute) {
    const std::string_view name = attribute.name(), text = attribute.value();
    if (name == "keywords") {
        for (std::string_view keyword : Strings::Words(text)) material.SetKeyword(keyword);
    } else if (name == "queue") {
        material.queue = RenderQueue::Parse(text);
        if (!material.queue) xml.SlipUnreadable(attribute);
    } else if (!name.starts_with('_')) {
        if (!material.state.Parse(name, text)) xml.SlipUnreadable(attribute);
    } else if (!material.HasProperty(name)) {
        xml.Slip(attribute, fmt::format("shader '{}' has no uniform {}", material.GetShader()->Name(), name));
    } else if (!material.Parse(name, text)) {
        xml.Slip(attribute, fmt::format("{}: neither numbers, a colour nor a texture: {}", name, text));
    }
}

}  // namespace

Material::Material(std::shared_ptr<Shader> shader) : m_shader(std::move(shader)) {}

std::shared_ptr<Material> Material::Find(std::string_view path) { return Assets::Load<Material>(path); }

std::shared_ptr<Material> Material::FromShader(std::string_view shaderName) {
    auto material = std::make_shared<Material>(Shader::Find(shaderName));
    if (!material->m_shader) Log::Error(fmt::format("no such shader: {}", shaderName));
    material->SetAssetName(std::string(shaderName));
    return material;
}

std::shared_ptr<Material> Material::Read(const AssetFile& file) {
    const std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;
    const pugi::xml_attribute shaderName = xml->Root().attribute("shader");
    auto material = std::make_shared<Material>(Shader::Find(shaderName.value()));
    if (!material->m_shader) {
        xml->Slip(xml->Root(), fmt::format("no such shader: {}", shaderName.value()));
        return nullptr;
    }
    for (pugi::xml_attribute attribute : xml->Root().attributes())
        if (attribute != shaderName) ReadMaterialAttribute(*material, *xml, attribute);
    return material;
}

std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>(m_shader);
    copy->CopyFrom(*this);
    copy->SetAssetName(AssetName());
    return copy;
}

void Material::CopyFrom(const Material& other) {
    ShaderValues::operator=(other);
    m_shader = other.m_shader;
    state = other.state;
    queue = other.queue;
}

bool Material::HasProperty(ShaderName name) const { return m_shader && m_shader->HasUniform(name); }

int Material::Queue() const { return queue.value_or(m_shader ? m_shader->queue : RenderQueue::kOpaque); }

const ShaderValues& Material::HolderOf(ShaderName name) const {
    if (m_shader && !FindEntry(name)) return m_shader->defaults;
    return *this;
}

Color Material::MainColor() const {
    const ShaderValues& holder = HolderOf(kMaterialColor);
    return holder.FindEntry(kMaterialColor) ? holder.GetColor(kMaterialColor) : Color::White();
}

void Material::SetMainColor(Color color) { SetColor(kMaterialColor, color); }

std::shared_ptr<Texture> Material::MainTexture() const {
    return HolderOf(kMaterialTexture).GetTexture(kMaterialTexture);
}

void Material::SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture(kMaterialTexture, std::move(texture)); }

Vec2 Material::MainTextureScale() const { return Vec2(TilingOf(*this)); }

Vec2 Material::MainTextureOffset() const { return {TilingOf(*this).z, TilingOf(*this).w}; }

void Material::SetMainTextureOffset(Vec2 offset) { SetVector(kMaterialTiling, Vec4(MainTextureScale(), offset)); }
