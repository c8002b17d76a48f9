#pragma once

#include <memory>
#include <string>

#include "engine/app/EngineOptions.h"
#include "engine/core/Service.h"

class TemporaryFolder;

// One run of the engine: it owns every service and knows the order of a frame.
class Engine : public Service<Engine> {
public:
    static constexpr float kFrameSeconds = 1 / 60.f;

    explicit Engine(EngineOptions options = {});
    ~Engine();  // the quitting step, then every object's disabled and destroyed steps

    void Step(float seconds);  // one frame
    void Step() { Step(m_frameSeconds); }
    void SetFrameRate(float perSecond) { m_frameSeconds = 1 / perSecond; }  // of frames that are stepped by hand
    float FrameSeconds() const { return m_frameSeconds; }
    int FramesIn(float seconds) const;
    void Run();  // frames by the real clock, until Quit

    void Quit() { m_quitRequested = true; }  // after this frame
    bool IsQuitRequested() const { return m_quitRequested; }

    // The application went to the background or came back.
    void SetPaused(bool paused);
    bool IsPaused() const { return m_paused; }

    const EngineOptions& Options() const { return m_options; }
    const std::string& DataFolder() const { return m_options.dataFolder; }
    const std::string& PicturesFolder() const { return m_options.picturesFolder; }

private:
    struct Services;

    EngineOptions m_options;
    std::unique_ptr<TemporaryFolder> m_temporaryData;
    std::unique_ptr<Services> m_services;
    float m_frameSeconds = kFrameSeconds;
    bool m_paused = false;
    bool m_quitRequested = false;
};
