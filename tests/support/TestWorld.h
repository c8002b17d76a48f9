#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/app/Engine.h"
#include "engine/core/Signal.h"
#include "engine/scene/Scenes.h"

// A clean run of the game, stepped by hand, with the project's assets and an empty data folder.
// An error in the log that the test has not taken fails the test.
class TestWorld {
public:
    explicit TestWorld(EngineOptions options = {});
    ~TestWorld();

    // Adds a scene of these <object> elements to what is loaded; no frame passes. Gives its first root.
    SceneObject& Load(std::string_view objects);
    void AddFile(std::string_view fileName, std::string text);  // "templates/Gun.template"

    void SetFrameRate(float perSecond) { m_engine->SetFrameRate(perSecond); }  // 60 in every new run
    void Step(int frames = 1);
    void Play(float seconds);
    bool PlayUntil(const std::function<bool()>& condition, float atMostSeconds = 10);

    // By name or path, hidden ones too. Throws, and so fails the test, when there is none.
    SceneObject& Find(std::string_view nameOrPath) const;
    template <class T>
    T& Get(std::string_view nameOrPath) const {
        return *static_cast<T*>(Require(Find(nameOrPath), kClassId<T>));
    }

    std::vector<std::string> TakeErrors();
    std::vector<std::string> TakeWarnings();

    Engine& GetEngine() { return *m_engine; }
    // Ends the run and begins another on the same data folder, as closing and opening the game would.
    void Restart();

private:
    struct State;
    static void* Require(const SceneObject& object, ClassId id);

    std::unique_ptr<State> m_state;
    std::unique_ptr<Engine> m_engine;
};
