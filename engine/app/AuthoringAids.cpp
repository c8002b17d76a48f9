#include "engine/app/AuthoringAids.h"

#include <fmt/ranges.h>

#include <limits>

#include "engine/app/AssetFolders.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvases.h"
#include "engine/canvas/Graphic.h"
#include "engine/core/LogPrinting.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"

namespace {

constexpr float kFileLookGap = 0.5f;  // seconds

// By bounds; a box that the camera stands in, such as the sky's, comes last.
SceneObject* NearestDrawn(const Camera& camera, Vec2 screenPoint) {
    const Ray ray = camera.ScreenToRay(screenPoint);
    SceneObject* nearest = nullptr;
    float nearestDistance = std::numeric_limits<float>::max();
    for (const Renderer* renderer : Scenes::FindAll<Renderer>()) {
        if (!renderer->IsRunning() || !camera.layers.Has(renderer->Object().Layer())) continue;
        const Bounds bounds = renderer->WorldBounds();
        std::optional<float> distance = bounds.Raycast(ray);
        if (distance == 0.f) distance = camera.farClip + glm::length(bounds.extents);
        if (!distance || *distance >= nearestDistance) continue;
        nearest = &renderer->Object();
        nearestDistance = *distance;
    }
    return nearest;
}

// With each file on the way up, so that a part of a template also says where the template is used.
std::string WhereAuthored(const SceneObject& object) {
    std::vector<std::string> places;
    std::string_view file;
    for (const SceneObject* link = &object; link; link = link->Parent()) {
        const SourcePlace place = link->AuthoredAt();
        if (place.file.empty() || place.file == file) continue;
        file = place.file;
        places.push_back(place.Text());
    }
    return places.empty() ? "made by code" : fmt::format("{}", fmt::join(places, " in "));
}

}  // namespace

AuthoringAids::AuthoringAids() : m_watchesFiles(Window::Instance().IsShown() && RunsWhereItWasBuilt()) {}

SceneObject* AuthoringAids::ObjectAt(Vec2 screenPoint) {
    for (const Graphic* graphic : Canvases::ShownAt(screenPoint))
        if (!graphic->As<HitArea>()) return &graphic->Object();

    SceneObject* topmost = nullptr;
    for (const Camera* camera : Camera::All()) {
        if (camera->target || !camera->PixelRect().Contains(screenPoint)) continue;
        if (SceneObject* drawn = NearestDrawn(*camera, screenPoint)) topmost = drawn;
    }
    return topmost;
}

void AuthoringAids::ReloadScenes() {
    Scenes::Reload();
    for (const Scene* scene : Scenes::Loaded()) {
        const bool allOfItLives = scene->Roots().empty();  // kept across scenes
        if (scene != &Scenes::Active() && !allOfItLives && Scenes::CanLoad(scene->Name()))
            Scenes::Load(scene->Name(), LoadMode::Additive);
    }
}

void AuthoringAids::Process() {
    if (Input::WentDown(Key::F1)) {
        const SceneObject* object = ObjectAt(Input::MousePosition());
        LogPrinting::Answer(object ? fmt::format("{}: {}", object->Path(), WhereAuthored(*object))
                                   : "nothing is under the pointer");
    }

    if (!m_watchesFiles || Time::UnscaledNow() < m_nextLookAtFiles || Scenes::IsLoading()) return;
    m_nextLookAtFiles = Time::UnscaledNow() + kFileLookGap;
    if (!Assets::ReleaseIfChanged()) return;
    LogPrinting::Answer("a file has changed: loading the scenes again");
    ReloadScenes();
}
