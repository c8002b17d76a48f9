#include "engine/scene/Scenes.h"

#include <fmt/format.h>

#include <algorithm>
#include <future>
#include <utility>

#include "engine/assets/Assets.h"
#include "engine/assets/ReadAhead.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneBuilder.h"
#include "engine/scene/SceneFile.h"

namespace {

constexpr const char* kSceneExtension = ".scene";

std::string_view WithoutFolders(std::string_view path) { return path.substr(path.rfind('/') + 1); }

// Depth first until `visit` says that it has found what it wants.
SceneObject* SearchObjects(const std::vector<SceneObject*>& objects, Hidden hidden,
                           const std::function<bool(SceneObject&)>& visit) {
    for (SceneObject* object : objects) {
        if (hidden == Hidden::Skip && !object->IsActiveInHierarchy()) continue;
        if (visit(*object)) return object;
        if (SceneObject* found = SearchObjects(object->Children(), hidden, visit)) return found;
    }
    return nullptr;
}

bool PathEndsAt(const SceneObject* object, std::string_view path) {
    const size_t slash = path.rfind('/');
    if (!object || object->Name() != path.substr(slash + 1)) return false;
    if (slash == path.npos) return true;
    return slash == 0 ? !object->Parent() : PathEndsAt(object->Parent(), path.substr(0, slash));
}

}  // namespace

std::optional<AssetFile> FindSceneFile(std::string_view name) {
    if (auto file = Assets::FindFile(name, kSceneExtension)) return file;
    for (const std::string& path : Assets::ListFiles(kSceneExtension))
        if (WithoutFolders(path) == name) return Assets::FindFile(path, kSceneExtension);
    return std::nullopt;
}

struct SceneLoad::Work {
    std::optional<ReadAhead> assets;
    std::future<std::unique_ptr<XmlFile>> parsing;
    std::unique_ptr<XmlFile> file;
    std::unique_ptr<Scene> scene;
    std::optional<SceneBuilder> builder;
    bool built = false;
};

SceneLoad::SceneLoad(std::string name, LoadMode mode, bool blocking)
    : m_name(std::move(name)), m_mode(mode), m_blocking(blocking), m_work(std::make_unique<Work>()) {
    const std::optional<AssetFile> file = FindSceneFile(m_name);
    if (file && !blocking) m_work->assets.emplace(std::vector{file->path});
    m_work->parsing = std::async(blocking ? std::launch::deferred : std::launch::async,
                                 [file, name = m_name]() -> std::unique_ptr<XmlFile> {
                                     if (!file) Log::Error(fmt::format("no such scene: {}", name));
                                     return file ? file->ReadXml() : nullptr;
                                 });
}

SceneLoad::~SceneLoad() = default;

Scenes::Scenes(bool repeatable) : m_repeatable(repeatable) {}

Scenes::~Scenes() { UnloadAll(); }

bool Scenes::Request::Loads(std::string_view name) const {
    return load && WithoutFolders(load->m_name) == WithoutFolders(name);
}

bool Scenes::CanLoad(std::string_view name) { return FindSceneFile(name).has_value(); }

void Scenes::Load(std::string name, LoadMode mode) { Instance().Enqueue(std::move(name), mode, true); }

std::shared_ptr<SceneLoad> Scenes::LoadAsync(std::string name, LoadMode mode) {
    return Instance().Enqueue(std::move(name), mode, false);
}

void Scenes::Reload() { Load(ActiveName()); }

bool Scenes::Unload(std::string_view name) {
    auto& requests = Instance().m_requests;
    const auto loadsIt = [name](const Request& request) { return request.Loads(name); };
    if (!IsLoaded(name) && std::ranges::none_of(requests, loadsIt)) return false;
    requests.push_back({.unload = std::string(name)});
    return true;
}

bool Scenes::IsLoaded(std::string_view name) { return Instance().FindScene(name) != nullptr; }

bool Scenes::IsLoading() {
    return std::ranges::any_of(Instance().m_requests,
                               [](auto& request) { return request.load && !request.load->m_done; });
}

Scene& Scenes::Active() {
    Scenes& scenes = Instance();
    if (scenes.m_scenes.empty()) scenes.m_scenes.push_back(std::make_unique<Scene>("", Scene::State::Running));
    return scenes.m_active ? *scenes.m_active : *scenes.m_scenes.front();
}

Scene& Scenes::Persistent() { return Instance().m_persistent; }

std::vector<Scene*> Scenes::Loaded() {
    std::vector<Scene*> loaded{&Persistent()};
    for (const auto& scene : Instance().m_scenes) loaded.push_back(scene.get());
    return loaded;
}

std::vector<SceneObject*> Scenes::Roots(Hidden hidden) {
    std::vector<SceneObject*> roots;
    for (const Scene* scene : Loaded())
        for (SceneObject* root : scene->Roots())
            if (hidden == Hidden::Include || root->IsActiveInHierarchy()) roots.push_back(root);
    return roots;
}

SceneObject* Scenes::FindByName(std::string_view name, Hidden hidden) {
    return SearchObjects(Roots(hidden), hidden, [&](SceneObject& object) { return PathEndsAt(&object, name); });
}

SceneObject* Scenes::FindByTag(std::string_view tag) {
    return SearchObjects(Roots(Hidden::Skip), Hidden::Skip, [&](SceneObject& object) { return object.Tag() == tag; });
}

std::shared_ptr<SceneLoad> Scenes::Enqueue(std::string name, LoadMode mode, bool blocking) {
    m_requests.push_back({std::make_shared<SceneLoad>(std::move(name), mode, blocking)});
    return m_requests.back().load;
}

void Scenes::ProcessDue() {
    // What the steps of these scenes ask for waits for the next frame.
    size_t due = m_requests.size();
    for (size_t next = 0; next < due;) {
        const Request request = m_requests[next];
        if (request.load) {
            // A blocking load does not wait for slices, not even for those of a load before it.
            const bool atOnce = std::any_of(m_requests.begin() + next, m_requests.begin() + due,
                                            [](const Request& later) { return later.load && later.load->m_blocking; });
            if (!Advance(*request.load, atOnce)) return;
            if (request.load->m_held && !request.load->m_failed) {
                ++next;
                continue;
            }
        } else if (std::any_of(m_requests.begin(), m_requests.begin() + next,
                               [&](const Request& held) { return held.Loads(request.unload); })) {
            ++next;  // it follows the load, or the scene would stay
            continue;
        }
        m_requests.erase(m_requests.begin() + next);
        --due;
        if (request.load) {
            Activate(*request.load);
        } else if (Scene* scene = FindScene(request.unload)) {
            Remove(*scene);
        }
    }
}

// True when nothing is left to do but activating it.
bool Scenes::Advance(SceneLoad& load, bool atOnce) {
    using namespace std::chrono;
    SceneLoad::Work& work = *load.m_work;
    if (work.built) return true;
    if (!work.builder) {
        if (!atOnce && !m_repeatable && work.parsing.wait_for(0s) != std::future_status::ready) return false;
        if (work.assets && atOnce) work.assets->Finish();
        if (work.assets && !work.assets->Advance()) return false;
        work.file = work.parsing.get();
        load.m_failed = !work.file;
        if (load.m_failed) return true;
        work.scene = std::make_unique<Scene>(std::string(WithoutFolders(load.m_name)), Scene::State::Building);
        work.builder.emplace(*work.file, *work.scene);
    }

    constexpr auto kSlice = 1500us;
    constexpr size_t kElementsInASlice = 1000;  // about as long, and the same on every machine
    constexpr size_t kElementsBetweenLooks = 16;
    if (atOnce || m_repeatable) {
        work.built = work.builder->Advance(atOnce ? SIZE_MAX : kElementsInASlice);
    } else {
        for (const auto end = steady_clock::now() + kSlice; !work.built && steady_clock::now() < end;)
            work.built = work.builder->Advance(kElementsBetweenLooks);
    }
    load.m_progress = SceneLoad::kBuiltProgress * work.builder->Progress();
    return work.built && atOnce;  // otherwise the first steps get a frame of their own
}

void Scenes::Activate(SceneLoad& load) {
    std::unique_ptr<Scene> built = std::move(load.m_work->scene);
    const std::unique_ptr<SceneLoad::Work> work = std::move(load.m_work);  // holds what the first steps may ask for
    load.m_progress = 1;
    load.m_done = true;
    if (load.m_failed) return;

    Scene& scene = *built;
    if (load.m_mode == LoadMode::Single) {
        while (!m_scenes.empty()) Remove(*m_scenes.back());
        m_active = &scene;
        Time::NoteSceneLoaded();
    }
    m_scenes.push_back(std::move(built));
    scene.Run();
    sceneLoaded.Emit(scene);
}

void Scenes::Remove(Scene& scene) {
    scene.Clear();
    if (m_active == &scene) m_active = nullptr;
    std::erase_if(m_scenes, [&](const auto& loaded) { return loaded.get() == &scene; });
}

void Scenes::UnloadAll() {
    while (!m_scenes.empty() || !m_persistent.Roots().empty()) {
        if (m_scenes.empty())
            m_persistent.Clear();
        else
            Remove(*m_scenes.back());
    }
    // Whoever still holds a load must not keep its half-built objects beyond the engine.
    for (const Request& request : std::exchange(m_requests, {}))
        if (request.load) request.load->m_work.reset();
}

Scene* Scenes::FindScene(std::string_view name) const {
    name = WithoutFolders(name);
    const auto found = std::ranges::find_if(m_scenes, [&](const auto& scene) { return scene->Name() == name; });
    return found == m_scenes.end() ? nullptr : found->get();
}
