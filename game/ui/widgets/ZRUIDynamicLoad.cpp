#include "game/ui/widgets/ZRUIDynamicLoad.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"

namespace {

constexpr std::string_view RESOURCES_PATH_PREFIX = "Resources/";

void LoadPictureOf(const SceneObject& object, std::string_view path) {
    if (path.empty()) return;
    if (auto* image = object.Get<Image>()) return image->SetSprite(Assets::Load<Sprite>(path));
    if (auto* raw = object.Get<RawImage>()) raw->SetTexture(Assets::Load<Texture>(path));
}

void ReleasePictureOf(const SceneObject& object) {
    auto* image = object.Get<Image>();
    auto* raw = object.Get<RawImage>();
    if (image && image->GetSprite()) {
        Assets::Release(image->GetSprite()->AssetPath());
        image->SetSprite(nullptr);
    } else if (raw && raw->GetTexture()) {
        Assets::Release(raw->GetTexture()->AssetPath());
        raw->SetTexture(nullptr);
    }
}

}  // namespace

void ZRUIDynamicLoad::Describe(Fields<ZRUIDynamicLoad>& f) {
    f.Base<Component>();
    FIELD(m_resourcePath);
}

void ZRUIDynamicLoad::OnEnabled() { LoadPictureOf(Object(), m_resourcePath); }

void ZRUIDynamicLoad::OnDisabled() { ReleasePictureOf(Object()); }

void ZRUIDynamicLoadManual::Describe(Fields<ZRUIDynamicLoadManual>& f) {
    f.Base<Component>();
    FIELD(m_fullPath);
}

std::string ZRUIDynamicLoadManual::ResourcePath() const {
    const size_t prefix = m_fullPath.find(RESOURCES_PATH_PREFIX);
    if (prefix == std::string::npos) return {};
    const std::string path = m_fullPath.substr(prefix + RESOURCES_PATH_PREFIX.size());
    const size_t last = path.find_last_of("./");
    return last != std::string::npos && path[last] == '.' ? path.substr(0, last) : path;
}

void ZRUIDynamicLoadManual::OnEnabled() { LoadPictureOf(Object(), ResourcePath()); }

void ZRUIDynamicLoadManual::OnDisabled() { ReleasePictureOf(Object()); }
