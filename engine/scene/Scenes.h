#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/AsyncOperation.h"
#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

enum class LoadMode { Single, Additive };

// A scene on its way in.
class SceneLoad final : public AsyncOperation {
public:
    static constexpr float kBuiltProgress = 0.9f;

    SceneLoad(std::string name, LoadMode mode, bool blocking);
    ~SceneLoad() override;

    bool IsDone() const override { return m_done; }
    bool HasFailed() const { return m_failed; }  // no such scene, or its text is not XML; it is done then
    float Progress() const { return m_progress; }

    // While held, the built scene waits at kBuiltProgress, and the loads behind it pass.
    void HoldActivation(bool held) { m_held = held; }

private:
    friend class Scenes;
    struct Work;

    std::string m_name;
    LoadMode m_mode;
    bool m_blocking;
    bool m_held = false;
    bool m_done = false;
    bool m_failed = false;
    float m_progress = 0;
    std::unique_ptr<Work> m_work;
};

// The loaded scenes. A scene is named like its ".scene" file, in whichever folder that lies. Loads and unloads take
// effect at the start of a frame, in the order in which they were asked for, never inside the call.
class Scenes : public Service<Scenes> {
public:
    // With `repeatable`, how many frames a load takes depends on the file alone, not on the machine.
    explicit Scenes(bool repeatable);
    ~Scenes();

    static bool CanLoad(std::string_view name);
    static void Load(std::string name, LoadMode mode = LoadMode::Single);  // there in the next frame
    static std::shared_ptr<SceneLoad> LoadAsync(std::string name, LoadMode mode = LoadMode::Single);
    static void Reload();
    static bool Unload(std::string_view name);  // false when it is neither loaded nor on its way

    static bool IsLoaded(std::string_view name);
    static bool IsLoading();  // anything
    static Scene& Active();   // where new objects go
    static const std::string& ActiveName() { return Active().Name(); }
    static Scene& Persistent();
    static std::vector<Scene*> Loaded();  // the persistent one first

    // Among the objects that are active in the hierarchy, in all loaded scenes.
    // A name may be the end of a path, or a whole one: "Play", "Buttons/Play", "/Home/Buttons/Play".
    static SceneObject* FindByName(std::string_view name, Hidden hidden = Hidden::Skip);
    static SceneObject* FindByTag(std::string_view tag);
    template <class T>
    static std::vector<T*> FindAll(Hidden hidden = Hidden::Skip) {
        std::vector<T*> found;
        for (const SceneObject* root : Roots(hidden))
            for (T* match : root->GetAllBelow<T>(hidden)) found.push_back(match);
        return found;
    }
    template <class T>
    static T* Find(Hidden hidden = Hidden::Skip) {
        for (const SceneObject* root : Roots(hidden))
            if (T* match = root->GetBelow<T>(hidden)) return match;
        return nullptr;
    }
    static std::vector<SceneObject*> Roots(Hidden hidden);

    Signal<Scene&> sceneLoaded;  // after its created and enabled steps

    void ProcessDue();
    void UnloadAll();

private:
    struct Request {
        bool Loads(std::string_view name) const;

        std::shared_ptr<SceneLoad> load;  // or else
        std::string unload;
    };

    std::shared_ptr<SceneLoad> Enqueue(std::string name, LoadMode mode, bool blocking);
    bool Advance(SceneLoad& load, bool atOnce);
    void Activate(SceneLoad& load);
    void Remove(Scene& scene);
    Scene* FindScene(std::string_view name) const;

    bool m_repeatable;
    Scene m_persistent{"[Persistent]", Scene::State::Running};
    std::vector<std::unique_ptr<Scene>> m_scenes;
    Scene* m_active = nullptr;
    std::vector<Request> m_requests;
};
