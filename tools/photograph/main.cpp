// Takes the pictures of one scene of assets/photos/, without a display: see docs/photographs.md.

#include <fmt/format.h>
#include <algorithm>
#include <sstream>

#include "engine/app/Engine.h"
#include "engine/assets/UsedFiles.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/GameClasses.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/shell/photos/Photograph.h"

namespace {

constexpr int kSamples = 2;  // drawn pixels along each side of one that is kept
constexpr int kJpegQuality = 90;

Vec4 MeanOfSamples(const Texture& drawn, int x, int y) {
    Vec4 sum;
    for (int sample = 0; sample < kSamples * kSamples; ++sample) {
        const Color32 pixel = drawn.Pixel(x * kSamples + sample % kSamples, y * kSamples + sample / kSamples);
        sum += Vec4(pixel.r, pixel.g, pixel.b, pixel.a);
    }
    return sum / (255.f * kSamples * kSamples);
}

// Where the two differ, the background shows through.
std::shared_ptr<Texture> Develop(const Texture& onBlack, const Texture& onWhite) {
    const auto picture = Texture::Create(onBlack.Width() / kSamples, onBlack.Height() / kSamples);
    const auto byte = [](float share) { return static_cast<uint8_t>(Math::Clamp01(share) * 255 + 0.5f); };
    for (int y = 0; y < picture->Height(); ++y) {
        for (int x = 0; x < picture->Width(); ++x) {
            const Vec4 dark = MeanOfSamples(onBlack, x, y);
            const float alpha = 1 - (MeanOfSamples(onWhite, x, y).g - dark.g);
            const Vec4 color = dark / std::max(alpha, 1 / 255.f);
            picture->SetPixel(x, y, {byte(color.r), byte(color.g), byte(color.b), byte(alpha)});
        }
    }
    return picture;
}

std::shared_ptr<Texture> DrawOn(Color background, Camera& camera) {
    camera.clear = Camera::Clear::Color;
    camera.background = background;
    Engine::Instance().Step(0);
    return Graphics::Capture();
}

bool Take(const Photograph& photograph, const std::string& folder) {
    SceneObject& stage = photograph.Object();
    Camera* camera = stage.GetBelow<Camera>(Hidden::Include);
    if (!camera) return Log::Slip(stage.AuthoredAt(), "there is no camera for this photograph"), false;

    Screen::SetSize(static_cast<int>(photograph.size.x) * kSamples, static_cast<int>(photograph.size.y) * kSamples);
    stage.SetActive(true);
    for (float played = 0; played <= photograph.after; played += Engine::kFrameSeconds) Engine::Instance().Step();
    const auto onBlack = photograph.cutOut ? DrawOn(Color::Black(), *camera) : Graphics::Capture();
    const auto onWhite = photograph.cutOut ? DrawOn(Color::White(), *camera) : onBlack;
    stage.DestroyNow();

    const auto picture = Develop(*onBlack, *onWhite);
    const std::string path = fmt::format("{}/{}.{}", folder, photograph.path, photograph.cutOut ? "png" : "jpg");
    return Files::Replace(path, photograph.cutOut ? picture->EncodePng() : picture->EncodeJpeg(kJpegQuality),
                          Files::Readers::Everyone);
}

// A record has a line for each file that the pictures were made of: a hash of its content, a blank, and its path.
std::string RecordLine(const std::string& path) {
    return fmt::format("{:016x} {}", std::hash<std::string>()(Files::Read(path).value_or("")), path);
}

bool WriteRecord(const std::string& path) {
    std::string record;
    for (const std::string& file : UsedFiles::All()) record += RecordLine(file) + '\n';
    return Files::Replace(path, record);
}

bool IsRecordStillTrue(const std::string& path) {
    const std::optional<std::string> record = Files::Read(path);
    if (!record) return false;
    std::istringstream lines(*record);
    for (std::string line; std::getline(lines, line);)
        if (line != RecordLine(line.substr(line.find(' ') + 1))) return false;
    return true;
}

}  // namespace

// A slip in a scene is only logged: the tests fail on it, and a picture that lacks a prop need not stop the build.
int main(int argc, char** argv) {
    const bool ifOutdated = argc == 5 && argv[4] == std::string_view("--if-outdated");
    if (argc != 4 && !ifOutdated) return Log::Error("usage: photograph SCENE OUTPUT-FOLDER RECORD [--if-outdated]"), 2;
    if (ifOutdated && IsRecordStillTrue(argv[3])) return 0;

    RegisterGameClasses();
    Engine engine({.display = EngineOptions::Display::Offscreen});
    if (!Window::Instance().EnsureGraphics())
        return Log::Error("photographs need OpenGL; tools/prepare.sh installs it"), 1;
    PerformanceManager::SetPerformanceLevel(EPerformanceLevel::Ultra);
    PerformanceManager::ApplyCurrentLevels();
    Quality::Current().shadows = true;
    Quality::Current().shadowDistance = 120;  // metres

    Scenes::Load(argv[1]);
    engine.Step();
    if (!Scenes::IsLoaded(argv[1])) return 1;
    const auto take = [&](const Photograph* photograph) { return Take(*photograph, argv[2]); };
    return std::ranges::all_of(Scenes::FindAll<Photograph>(Hidden::Include), take) && WriteRecord(argv[3]) ? 0 : 1;
}
