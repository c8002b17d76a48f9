/*
 * Reads two JSON lists of an environment, one that fills the current baked light with textures and
 * one that tells meshes which texture and which part of it to use. AssignLightmaps runs first,
 * because the number of lightmaps already installed becomes the offset for the mesh indices.
 * Meshes are found by name among the active objects of the loaded scenes, then told apart by
 * position. A tag on the object marks it as done, so a later pass leaves it alone.
 */
#include "game/presentation/rendering/LightmapTransferApply.h"

#include <fmt/format.h>

#include <map>

#include "engine/assets/Assets.h"
#include "engine/render/BakedLight.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/data/JsonValue.h"

namespace {

constexpr std::string_view kAppliedTag = "LightmapApplied";
constexpr std::string_view kNeverLightmapped = "RLC_Drsng_Sandbags_Destruct_Mesh";
constexpr int kMostLightmaps = 1024;  // in one environment

// An empty array is still a list, so it counts as loaded; only a missing file or text that is no
// array gives none.
std::optional<JsonValue::List> LoadEntries(std::string_view path) {
    const std::shared_ptr<TextAsset> file = Assets::Load<TextAsset>(path);
    if (!file) return std::nullopt;
    const std::optional<JsonValue> json = JsonValue::Parse(file->text);
    if (json && json->As<JsonValue::List>()) return *json->As<JsonValue::List>();
    Log::Warning(file->fileName + ": not a JSON array");
    return std::nullopt;
}

// Whole and fractional numbers are separate types in the parsed JSON, so both are tried. A missing
// or non-numeric member counts as 0. The clamp keeps a huge double within the range of a float.
float NumberIn(const JsonValue* object, std::string_view key) {
    const JsonValue* member = object ? object->Find(key) : nullptr;
    if (!member) return 0;
    if (const int64_t* whole = member->As<int64_t>()) return float(*whole);
    return member->As<double>() ? float(Math::Clamp(*member->As<double>(), -1e30, 1e30)) : 0;
}

Vec4 VectorIn(const JsonValue& entry, std::string_view key) {
    const JsonValue* vector = entry.Find(key);
    return {NumberIn(vector, "x"), NumberIn(vector, "y"), NumberIn(vector, "z"), NumberIn(vector, "w")};
}

int IndexIn(const JsonValue& entry, std::string_view key) {
    return Math::Clamp(Math::RoundToInt(NumberIn(&entry, key)), -1, kMostLightmaps);
}

// Only the first name in the list is loaded.
std::shared_ptr<Texture> TextureOf(const JsonValue& entry, std::string_view environment) {
    const JsonValue* member = entry.Find("farNearTexNames");
    const JsonValue::List* names = member ? member->As<JsonValue::List>() : nullptr;
    if (!names || names->empty()) return nullptr;
    return Assets::Load<Texture>(fmt::format("Lighting/{}/{}", environment, names->front().ToText()));
}

using ObjectsByName = std::multimap<std::string_view, SceneObject*>;

// An inactive object hides its whole branch. The map's keys are views, so the names must stay
// unchanged while it is in use.
void CollectActive(SceneObject& object, ObjectsByName& objects) {
    if (!object.IsActive()) return;
    objects.emplace(object.Name(), &object);
    for (SceneObject* child : object.Children()) CollectActive(*child, objects);
}

// With several renderers below and none of its own, the choice would be ambiguous, so there is
// none.
MeshRenderer* OnlyRendererOf(const SceneObject& object) {
    if (MeshRenderer* own = object.Get<MeshRenderer>()) return own;
    const std::vector<MeshRenderer*> below = object.GetAllBelow<MeshRenderer>();
    return below.size() == 1 ? below.front() : nullptr;
}

}  // namespace

void LightmapTransferApply::AssignLightmaps() { AssignLightmaps(Scenes::ActiveName(), false); }

void LightmapTransferApply::AssignLightmaps(std::string_view environment, bool append) {
    const std::optional<JsonValue::List> entries = LoadEntries(fmt::format("Lighting/{}/lmaps", environment));
    if (!entries) return;

    std::vector<std::shared_ptr<Texture>>& lightmaps = BakedLight::Current().lightmaps;
    if (!append) lightmaps.clear();
    const int base = static_cast<int>(lightmaps.size());
    for (const JsonValue& entry : *entries) {
        // This is the length the list needs to hold the entry: with two maps in front, lmIndex 0
        // needs 3. An entry whose slot already exists loads nothing, and -1 adds no slot.
        const int count = base + IndexIn(entry, "lmIndex") + 1;
        if (count > std::ssize(lightmaps)) lightmaps.resize(count, TextureOf(entry, environment));
    }
    AssignMeshOffsets(environment, base);
}

void LightmapTransferApply::AssignMeshOffsets(std::string_view environment, int indexOffset) {
    LoadAndApplyMeshData(fmt::format("Lighting/{}/meshData", environment), indexOffset);
}

void LightmapTransferApply::LoadAndApplyMeshData(std::string_view resourcePath, int indexOffset) {
    const std::optional<JsonValue::List> entries = LoadEntries(resourcePath);
    if (!entries) return;
    ObjectsByName objects;
    for (SceneObject* root : Scenes::Roots(Hidden::Skip)) CollectActive(*root, objects);
    objects.erase(kNeverLightmapped);

    for (const JsonValue& entry : *entries) {
        const JsonValue* name = entry.Find("goName");
        if (!name) continue;
        // Objects may share a name, so each one with this name is tested for position. The tag
        // makes the first matching entry win, and it is set even where no single renderer was
        // found.
        for (auto [named, end] = objects.equal_range(name->ToText()); named != end; ++named) {
            SceneObject& object = *named->second;
            if (object.Tag() == kAppliedTag || !RoughlyEqual(object.Position(), VectorIn(entry, "position"))) continue;
            if (MeshRenderer* renderer = OnlyRendererOf(object))
                ApplyToMesh(*renderer, IndexIn(entry, "lmapIndex") + indexOffset, VectorIn(entry, "lmapOffsets"));
            object.SetTag(std::string(kAppliedTag));
        }
    }
}

void LightmapTransferApply::ApplyToMesh(MeshRenderer& renderer, int index, Vec4 scaleOffset) {
    if (renderer.IsBatched()) return;
    renderer.lightmapIndex = index;
    renderer.lightmapScaleOffset = scaleOffset;
}

// Only the scene's position is rounded to whole millimetres. On one axis, 1.004 against a baked
// 1.0 differs by 4 and matches, while 1.010 differs by 10 and does not.
bool LightmapTransferApply::RoughlyEqual(Vec3 position, Vec3 baked) {
    constexpr float kTolerance = 10;  // millimetres
    const Vec3 apart = glm::abs(glm::round(position * 1000.f) - baked * 1000.f);
    return apart.x < kTolerance && apart.y < kTolerance && apart.z < kTolerance;
}
