#include "engine/render/Graphics.h"

#include <malloc.h>

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <utility>

#include "engine/app/EngineOptions.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/platform/DisplayLoss.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugDraw.h"
#include "engine/render/Material.h"
#include "engine/render/PassQueue.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/SceneView.h"
#include "engine/render/Screen.h"
#include "engine/render/Shader.h"
#include "engine/render/gl/GlDriver.h"
#include "engine/render/gl/GlPresenter.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr Rect kWholeTarget{0, 0, 1, 1};
constexpr size_t kMostWaitingPasses = 512;  // a target that is drawn on and never cleared must be drawn some time
constexpr int kFramesToKeepTemporary = 120;
constexpr int kSoftwareShadowMapSize = 1024;

struct GlobalValues : ShaderValues {};

// The software driver takes and frees megabytes in every frame. If the allocator hands them back to the system each
// time, a frame takes three times as long.
void KeepFreedMemory() {
#ifdef __GLIBC__
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);  // the most that it accepts
#endif
}

Mesh SquareMesh(const Rect& uv) {
    MeshData square;
    square.AddRect(kWholeTarget, Color32::From(Color::White()), uv);
    return Mesh(std::move(square));
}

bool HasImageEffect(const Component* component) {
    return component->IsRunning() && component->Overrides(Step::RenderImage);
}

// Of a camera that waits for something to show, as the dialogs' does. It would only clear the depth, which takes the
// software driver milliseconds, and matters only to a camera that keeps the depth it finds.
bool IsIdle(const RenderPass& pass) {
    return pass.calls.empty() && !pass.clearColor &&
           std::ranges::count(Camera::All(), Camera::Clear::Nothing, &Camera::clear) == 0;
}

}  // namespace

struct Graphics::State {
    struct TemporaryTarget {
        std::shared_ptr<RenderTexture> texture;
        std::weak_ptr<RenderTexture> lease;
        int idleFrames = 0;
    };

    GlDriver* Driver() {
        if (driver || !wantsDriver) return driver.get();
        Window& window = Window::Instance();
        wantsDriver = window.EnsureGraphics();
        if (!wantsDriver) return nullptr;
        driver = std::make_unique<GlDriver>();
        if (DrawsEveryFrame() && driver->IsSoftware() && window.AddContexts())
            presenter = std::make_unique<GlPresenter>(window);
        DisplayLoss::Survive();  // not before: opening a window on a lost display crashes SDL
        return driver.get();
    }

    bool DrawsEveryFrame() const { return wantsEveryFrame || Window::Instance().IsShown(); }
    bool IsSlowDriver() { return DrawsEveryFrame() && Driver() && driver->IsSoftware(); }

    const Material& Standard(std::shared_ptr<Material>& kept, std::string_view shader) {
        if (!kept || kept->GetShader() != Shader::Find(shader)) kept = Material::FromShader(shader);
        return *kept;
    }

    void Enqueue(std::shared_ptr<const RenderPass> pass) {
        Instance().passAdded.Emit(*pass);
        if (wantsDriver) queue.Add(std::move(pass));
    }

    void EnqueueAndRecord(std::shared_ptr<const RenderPass> pass) {
        recording.push_back(pass);
        Enqueue(std::move(pass));
    }

    void Flush() {
        const std::vector<std::shared_ptr<const RenderPass>> passes = queue.Take();
        if (!Driver()) return;
        for (size_t i = 0; i < passes.size(); ++i) {
            driver->Execute(*passes[i]);
            const bool isDrawnOn = i + 1 < passes.size() && passes[i + 1]->target == passes[i]->target;
            if (!isDrawnOn) driver->FinishTarget(*passes[i]->target);  // no pass reads its own target
        }
    }

    // Without a window the pixels are fetched instead, which waits for them and costs about as much.
    void Show(Window& window) {
        if (presenter) return presenter->Show(*screen);
        if (!window.IsShown()) {
            unseenPixels.resize(size_t(screen->Width()) * screen->Height() * sizeof(Color32));
            return driver->ReadPixels(*screen, unseenPixels);
        }
        driver->CopyToWindow(*screen, window.Width(), window.Height());
        window.Present();
    }

    // `from` and `to` are fractions of the two.
    void Blit(Texture& source, const Rect& from, RenderTexture& destination, const Rect& to, const Material& material,
              int passIndex) {
        if (&source == &destination) return Log::Error("a texture cannot be copied onto itself");
        auto pass = MakeRecycled<RenderPass>(RenderPass::Kind::Flat, destination);
        pass->SetViewport(to);
        pass->projection = glm::ortho(0.f, 1.f, 0.f, 1.f, -1.f, 1.f);
        const Mesh square = from == kWholeTarget ? unitSquare : SquareMesh(from);
        DrawList(pass->calls, nullptr)
            .Add({.mesh = &square, .material = &material, .mainTexture = source.shared_from_this()});
        if (pass->calls.empty()) return;

        const Shader& shader = *material.GetShader();
        if (passIndex >= std::ssize(shader.passes)) return Log::Error(shader.Name() + ": no such pass");
        pass->calls.front().pass = passIndex;
        const RenderState state = material.state.Over(shader.passes[std::max(passIndex, 0)].state);
        pass->fillsViewport = state.blend.value_or(Blend::Off) == Blend::Off &&
                              state.colorWrite.value_or(ColorWrite::All) == ColorWrite::All;
        Enqueue(std::move(pass));
    }

    void Copy(Texture& source, const Rect& from, RenderTexture& destination, const Rect& to) {
        Blit(source, from, destination, to, Standard(copyMaterial, "engine/Copy"), kAllPasses);
    }

    bool wantsDriver = false;
    bool wantsEveryFrame = false;
    std::unique_ptr<GlDriver> driver;
    PassQueue queue;
    RecycledVector<std::shared_ptr<const RenderPass>> recording, lastFrame;

    std::shared_ptr<RenderTexture> screen;
    std::shared_ptr<RenderTexture> screenBeingShown;  // while the presenter has it
    std::unique_ptr<GlPresenter> presenter;
    std::vector<uint8_t> unseenPixels;
    std::vector<TemporaryTarget> temporaries;
    RecycledVector<DrawCall> looseCalls;
    std::vector<const Camera*> rendering;

    const Mesh unitSquare = SquareMesh(kWholeTarget);
    std::shared_ptr<Material> copyMaterial, skyMaterial;
};

Graphics::Graphics(const EngineOptions& options) : m_state(std::make_unique<State>()) {
    m_state->wantsDriver = options.display != EngineOptions::Display::None;
    m_state->wantsEveryFrame = options.display == EngineOptions::Display::Unseen;
    if (m_state->wantsDriver) KeepFreedMemory();
}

Graphics::~Graphics() = default;

ShaderValues& Graphics::Globals() { return PerRun<GlobalValues>(); }

void Graphics::Draw(const DrawItem& item, int layer) {
    RecycledVector<DrawCall>& calls = Instance().m_state->looseCalls;
    const size_t before = calls.size();
    DrawList(calls, nullptr).Add(item);
    if (calls.size() == before) return;
    calls.back().layer = layer;
    calls.back().castsShadows = false;
}

void Graphics::Blit(Texture& source, RenderTexture& destination) {
    Instance().m_state->Copy(source, kWholeTarget, destination, kWholeTarget);
}

void Graphics::Blit(Texture& source, RenderTexture& destination, const Material& material, int pass) {
    Instance().m_state->Blit(source, kWholeTarget, destination, kWholeTarget, material, pass);
}

void Graphics::BlitPart(Texture& source, RenderTexture& destination, const Rect& part, const Material& material) {
    Instance().m_state->Blit(source, part, destination, part, material, kAllPasses);
}

void Graphics::Clear(RenderTexture& target, Color color) {
    auto pass = MakeRecycled<RenderPass>(RenderPass::Kind::Flat, target);
    pass->clearColor = color;
    pass->clearsDepth = true;
    Instance().m_state->Enqueue(std::move(pass));
}

std::shared_ptr<RenderTexture> Graphics::Temporary(const RenderTextureOptions& options) {
    std::vector<State::TemporaryTarget>& pool = Instance().m_state->temporaries;
    auto free = std::ranges::find_if(pool, [&](const State::TemporaryTarget& candidate) {
        return candidate.lease.expired() && candidate.texture->Options() == options;
    });
    if (free == pool.end()) free = pool.insert(pool.end(), {RenderTexture::Create(options)});

    // The caller's pointers are counted apart, since waiting passes hold the texture too and do not mind its reuse.
    const std::shared_ptr<RenderTexture> lease(
        free->texture.get(), [kept = free->texture](RenderTexture*) {}, RecyclingAllocator<RenderTexture>());
    lease->sampling = {};
    free->lease = lease;
    free->idleFrames = 0;
    return lease;
}

RenderTexture& Graphics::ScreenTarget() {
    State& state = *Instance().m_state;
    const Quality& quality = Quality::Current();
    const bool ownSize = quality.drawingWidth > 0 && quality.drawingHeight > 0;
    const RenderTextureOptions options{.width = ownSize ? quality.drawingWidth : Screen::Width(),
                                       .height = ownSize ? quality.drawingHeight : Screen::Height(),
                                       .depth = true,
                                       .samples = state.IsSlowDriver() ? 1 : quality.samples};
    if (!state.screen || state.screen->Options() != options) state.screen = RenderTexture::Create(options);
    return *state.screen;
}

void Graphics::DrawFrame() {
    State& state = *m_state;
    if (state.presenter) std::swap(state.screen, state.screenBeingShown);
    Clear(ScreenTarget(), Color::Black());
    const RecycledVector<Camera*> cameras = Camera::All();
    for (Camera* camera : RecycledVector<Ref<Camera>>(cameras.begin(), cameras.end()))
        if (camera && camera->IsRunning()) Render(*camera);
    DrawOverlays();

    state.lastFrame = std::exchange(state.recording, {});
    state.looseCalls.clear();
    DebugDraw::EndFrame();
    for (State::TemporaryTarget& temporary : state.temporaries) ++temporary.idleFrames;
    std::erase_if(state.temporaries, [](const auto& each) { return each.idleFrames > kFramesToKeepTemporary; });

    Window& window = Window::Instance();
    if (window.HasVerticalSync() != Quality::Current().verticalSync)
        window.SetVerticalSync(Quality::Current().verticalSync);
    state.queue.DropUnseen();
    const bool drawn = state.DrawsEveryFrame() && !window.IsMinimised();
    if (drawn || state.queue.Size() > kMostWaitingPasses) state.Flush();
    if (drawn && state.driver) state.Show(window);
}

void Graphics::Render(Camera& camera) {
    State& state = *m_state;
    SceneObject& object = camera.Object();
    if (std::ranges::count(state.rendering, &camera))
        return Log::Error(object.Path() + ": a camera cannot render from its own rendering");
    state.rendering.push_back(&camera);
    object.ForEachRunning([&](Component& component) { component.OnBeforeRender(camera); });

    const std::shared_ptr<RenderTexture> target = camera.target ? camera.target : ScreenTarget().Shared();
    auto pass = MakeRecycled<RenderPass>(RenderPass::Kind::Scene, *target);
    pass->SetViewport(camera.viewport);

    // Image effects get a picture of the viewport's size. One that does not clear begins with what is there.
    std::shared_ptr<RenderTexture> image;
    if (camera.IsAlive() && std::ranges::any_of(object.Components(), HasImageEffect)) {
        image = Temporary({.width = Math::RoundToInt(pass->viewport.width),
                           .height = Math::RoundToInt(pass->viewport.height),
                           .format = camera.hdr ? PixelFormat::RgbaHalf : PixelFormat::Rgba,
                           .depth = true,
                           .samples = target->Options().samples});
        if (camera.clear == Camera::Clear::Depth || camera.clear == Camera::Clear::Nothing)
            state.Copy(*target, camera.viewport, *image, kWholeTarget);
        pass = MakeRecycled<RenderPass>(RenderPass::Kind::Scene, *image);
    }

    if (camera.IsAlive()) {
        SceneView view(camera, *pass);
        view.Record(state.looseCalls, ShadowMapSize());
        view.AddSky(state.Standard(state.skyMaterial, "engine/Sky"));
        pass->clearsDepth |= image != nullptr;
        if (image || !IsIdle(*pass)) state.EnqueueAndRecord(std::move(pass));
        object.ForEachRunning([&](Component& component) { component.OnAfterRender(camera); });
    }
    if (image) ApplyImageEffects(camera, *image, *target);
    state.rendering.pop_back();
}

void Graphics::ApplyImageEffects(Camera& camera, RenderTexture& image, RenderTexture& target) {
    RecycledVector<Ref<Component>> effects;
    if (camera.IsAlive())
        for (Component* component : camera.Object().Components())
            if (HasImageEffect(component)) effects.push_back(component);

    const Rect viewport = camera.viewport;
    std::shared_ptr<RenderTexture> source = image.Shared();
    for (const Ref<Component>& effect : effects) {
        if (!effect || !effect->IsRunning()) continue;
        const bool isLast = &effect == &effects.back() && viewport == kWholeTarget;
        const std::shared_ptr<RenderTexture> destination =
            isLast ? target.Shared() : Temporary({image.Width(), image.Height(), image.Format()});

        // An effect that only looks at the picture leaves it as it is. Otherwise this copy is painted over and dropped.
        Blit(*source, *destination);
        effect->OnRenderImage(*source, *destination);
        if (isLast) return;
        source = destination;
    }
    m_state->Copy(*source, kWholeTarget, target, viewport);
}

void Graphics::DrawOverlays() {
    auto pass = MakeRecycled<RenderPass>(RenderPass::Kind::Flat, ScreenTarget());
    constexpr float kDepthRange = 1e4f;  // pixels, for what is turned out of the screen's plane
    pass->projection = glm::ortho(0.f, Screen::Size().x, 0.f, Screen::Size().y, -kDepthRange, kDepthRange);

    RecycledVector<DrawCall>& calls = pass->calls;
    DrawList list(calls, nullptr);
    overlayDrawing.Emit(list);
    const auto order = [](const DrawCall& call) { return std::pair(call.sortingLayer, call.sortingOrder); };
    if (!std::ranges::is_sorted(calls, {}, order)) std::ranges::stable_sort(calls, {}, order);

    DebugDraw::SubmitTo(list);
    if (!calls.empty()) m_state->EnqueueAndRecord(std::move(pass));
}

std::shared_ptr<Texture> Graphics::ReadPixels(RenderTexture& target) {
    m_state->Flush();
    std::shared_ptr<Texture> pixels = Texture::Create(target.Width(), target.Height());
    if (m_state->driver) {
        m_state->driver->ReadPixels(target, pixels->EditBytes());
    } else {
        pixels->Fill(Color32());
    }
    return pixels;
}

std::shared_ptr<Texture> Graphics::Capture() {
    const State& state = *Instance().m_state;
    std::shared_ptr<RenderTexture> shown = state.screen ? state.screen : ScreenTarget().Shared();
    if (shown->Size() != Screen::Size()) {
        const std::shared_ptr<RenderTexture> stretched = Temporary({Screen::Width(), Screen::Height()});
        Blit(*shown, *stretched);
        shown = stretched;
    }
    std::shared_ptr<Texture> picture = shown->ReadPixels();
    const std::span<uint8_t> bytes = picture->EditBytes();
    for (size_t alpha = 3; alpha < bytes.size(); alpha += 4) bytes[alpha] = 255;
    return picture;
}

bool Graphics::SavePicture(const std::string& path) {
    if (!Instance().m_state->Driver()) return Log::Error(path + ": there is no graphics driver to draw it"), false;
    const std::shared_ptr<Texture> picture = Capture();
    return Files::Replace(path, path.ends_with(".jpg") ? picture->EncodeJpeg() : picture->EncodePng());
}

std::vector<DrawCall> Graphics::Drawn() {
    std::vector<DrawCall> drawn;
    for (const auto& pass : Instance().m_state->lastFrame)
        for (const DrawCall* call : pass->InOrder()) drawn.push_back(*call);
    return drawn;
}

std::vector<DrawCall> Graphics::Drawn(const SceneObject& atOrBelow) {
    std::vector<DrawCall> drawn = Drawn();
    std::erase_if(drawn,
                  [&](const DrawCall& call) { return !call.source || !call.source->Object().IsWithin(atOrBelow); });
    return drawn;
}

bool Graphics::DrawsEveryFrame() { return Instance().m_state->DrawsEveryFrame(); }

void Graphics::DrawNow(const RenderPass& pass) {
    GlDriver* driver = Instance().m_state->Driver();
    if (!driver) return;
    driver->Execute(pass);
    driver->FinishTarget(*pass.target);
}

int Graphics::ShadowMapSize() {
    const int largest = Instance().m_state->IsSlowDriver() ? kSoftwareShadowMapSize : Texture::kLargestSide;
    return std::clamp(Quality::Current().shadowMapSize, 1, largest);
}
