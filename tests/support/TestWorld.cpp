#include "tests/support/TestWorld.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/core/Files.h"
#include "engine/core/LogPrinting.h"
#include "game/GameClasses.h"

struct TestWorld::State {
    TemporaryFolder dataFolder;
    EngineOptions options;
    std::vector<std::pair<std::string, std::string>> files;
    std::vector<std::string> errors;
    std::vector<std::string> warnings;
    Subscription listening;
    int scenesLoaded = 0;
};

TestWorld::TestWorld(EngineOptions options) : m_state(std::make_unique<State>()) {
    if (options.dataFolder.empty()) options.dataFolder = m_state->dataFolder.Path();
    m_state->options = std::move(options);
    m_state->listening = Log::Listen([this](const Log::Entry& entry) {
        if (entry.level == Log::Level::Error) m_state->errors.push_back(entry.message);
        if (entry.level == Log::Level::Warning) m_state->warnings.push_back(entry.message);
    });
    LogPrinting::Stop();
    RegisterGameClasses();
    Restart();
}

TestWorld::~TestWorld() {
    m_engine.reset();
    LogPrinting::From(Log::Level::Info);
    for (const std::string& error : m_state->errors) ADD_FAILURE() << "error in the log: " << error;
}

void TestWorld::Restart() {
    m_engine.reset();
    m_engine = std::make_unique<Engine>(m_state->options);
    for (const auto& [name, text] : m_state->files) Assets::AddFile(name, text);
}

SceneObject& TestWorld::Load(std::string_view objects) {
    const std::string name = fmt::format("Test{}", ++m_state->scenesLoaded);
    Assets::AddFile(fmt::format("scenes/{}.scene", name), fmt::format("<scene>{}</scene>", objects));
    Ref<SceneObject> first;
    const Subscription loaded = Scenes::Instance().sceneLoaded.Listen([&](Scene& scene) {
        if (scene.Name() == name && !scene.Roots().empty()) first = scene.Roots().front();
    });
    Scenes::Load(name, LoadMode::Additive);
    Scenes::Instance().ProcessDue();
    if (!first) throw std::runtime_error("the test's scene has no object");
    return *first;
}

void TestWorld::AddFile(std::string_view fileName, std::string text) {
    m_state->files.emplace_back(fileName, text);
    Assets::AddFile(fileName, std::move(text));
}

void TestWorld::Step(int frames) {
    for (int i = 0; i < frames; ++i) m_engine->Step();
}

void TestWorld::Play(float seconds) { Step(m_engine->FramesIn(seconds)); }

bool TestWorld::PlayUntil(const std::function<bool()>& condition, float atMostSeconds) {
    for (int frames = m_engine->FramesIn(atMostSeconds); !condition(); --frames) {
        if (frames == 0) return false;
        Step();
    }
    return true;
}

SceneObject& TestWorld::Find(std::string_view nameOrPath) const {
    if (SceneObject* found = Scenes::FindByName(nameOrPath, Hidden::Include)) return *found;
    throw std::runtime_error(fmt::format("no such object: {}", nameOrPath));
}

void* TestWorld::Require(const SceneObject& object, ClassId id) {
    if (void* component = object.Get(id)) return component;
    throw std::runtime_error(fmt::format("{} has no {}", object.Path(), id->name));
}

std::vector<std::string> TestWorld::TakeErrors() { return std::exchange(m_state->errors, {}); }

std::vector<std::string> TestWorld::TakeWarnings() { return std::exchange(m_state->warnings, {}); }
