#include "engine/render/gl/GlDriver.h"

#include <dlfcn.h>
#include <pthread.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <thread>

#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"
#include "engine/render/gl/GlLighting.h"
#include "engine/render/gl/GlProgram.h"
#include "engine/render/gl/GlRuns.h"
#include "engine/render/gl/GlShadowMap.h"
#include "engine/render/gl/GlState.h"

namespace {

const ShaderName kLocalToWorld = "u_localToWorld", kNormalToWorld = "u_normalToWorld", kWorldToClip = "u_worldToClip",
                 kClipToWorld = "u_clipToWorld", kWorldToView = "u_worldToView", kEye = "u_eye", kTint = "u_tint",
                 kTime = "u_time", kViewport = "u_viewport";

// The software driver works out vertices on our thread, and its others idle until they are told to begin with pixels.
constexpr uint32_t kIndicesBetweenFlushes = 3 * 4000;
constexpr uint32_t kFewestIndicesToSift = 3 * 64;

constexpr RenderState kFlatState{.depthTest = Compare::Always, .depthWrite = false, .cull = Cull::Off};
constexpr RenderState kCasterState{.depthTest = Compare::LessEqual, .depthWrite = true, .depthOffset = 1.5f};

std::string DriverText(GLenum which) {
    const GLubyte* text = glGetString(which);
    return text ? reinterpret_cast<const char*>(text) : "";
}

// The software driver leaks its tables each time that it is unloaded, and takes long to load for the next context.
void KeepDriverLoaded() {
    Dl_info library{};
    if (dladdr(glGetString(GL_VENDOR), &library)) dlopen(library.dli_fname, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

ShaderVariant VariantFor(const RenderPass& pass, const GlRun& run, const GlLighting& light, bool asShadow) {
    const DrawCall& call = *run.call;
    const auto isOn = [&](ShaderName keyword) {
        if (keyword == EngineKeywords::kCaster) return asShadow;
        if (keyword == EngineKeywords::kShadows) return !asShadow && light.HasShadows();
        if (keyword == EngineKeywords::kLamps) return !asShadow && light.HasLamps();
        if (keyword == EngineKeywords::kSeveralLamps) return !asShadow && light.HasSeveralLamps();
        if (keyword == EngineKeywords::kSmallFaces) return run.needs.smallFaces;
        if (keyword == EngineKeywords::kLightmap) return !asShadow && call.lightmap;
        if (keyword == EngineKeywords::kMorph) return call.morphTarget != nullptr;
        if (keyword == EngineKeywords::kTextured)
            return call.TextureFor(DrawCall::kMainTexture, pass.globals) != nullptr;
        return call.HasKeyword(keyword) || pass.globals.HasKeyword(keyword);
    };
    const std::vector<ShaderName>& keywords = call.shader->keywords;
    ShaderVariant variant{.detail = pass.shaderDetail};
    variant.depthOnly = asShadow && !std::ranges::count(keywords, EngineKeywords::kCaster);
    for (size_t bit = 0; bit < keywords.size(); ++bit) variant.keywords |= uint64_t{isOn(keywords[bit])} << bit;
    return variant;
}

// Whether it is known beforehand where the run's triangles will lie, and there are enough of them to be worth it.
bool CanBeSifted(const RenderPass& pass, const GlRun& run) {
    const DrawCall& call = *run.call;
    const auto isOn = [&](ShaderName keyword) { return call.HasKeyword(keyword) || pass.globals.HasKeyword(keyword); };
    return pass.kind == RenderPass::Kind::Scene && call.IsOpaque() && !call.morphTarget &&
           call.geometry->topology == MeshData::Topology::Triangles && run.range.firstIndex % 3 == 0 &&
           run.range.indexCount >= kFewestIndicesToSift && call.shader->passes.size() == 1 &&
           call.shader->rigidUnless && std::ranges::none_of(*call.shader->rigidUnless, isOn);
}

void ClearFor(const RenderPass& pass) {
    GlState::AllowAllWrites();
    if (!pass.CoversTarget()) GlState::SetScissor(pass.viewport);
    const Color color = pass.clearColor.value_or(Color());
    glClearColor(color.r, color.g, color.b, color.a);
    glClear((pass.clearColor ? GL_COLOR_BUFFER_BIT : 0) | (pass.clearsDepth ? GL_DEPTH_BUFFER_BIT : 0));
}

}  // namespace

GlDriver::GlDriver() : m_name(DriverText(GL_RENDERER)), m_white(Texture::White()), m_clear(Texture::Create(1, 1)) {
    KeepDriverLoaded();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

GlDriver::~GlDriver() = default;

bool GlDriver::IsSoftware() const { return m_name.starts_with("llvmpipe") || m_name.starts_with("softpipe"); }

void GlDriver::Execute(const RenderPass& pass) {
    const std::vector<const DrawCall*> calls = pass.InOrder();
    const GlRuns runs(pass, m_life);
    if (pass.lighting.shadows) DrawShadowMap(pass, runs.Casting(calls));

    GlTexture& target = TargetOf(*pass.target);
    glBindFramebuffer(GL_FRAMEBUFFER, target.DrawBuffer());
    GlState::SetViewport(pass.viewport);
    ClearFor(pass);
    const Mat4 worldToClip = pass.projection * pass.worldToView;
    uint32_t waitingIndices = 0;
    for (const GlRun& run : runs.Seen(calls)) {
        waitingIndices += Draw(pass, run, worldToClip, false);
        if (waitingIndices < kIndicesBetweenFlushes || !IsSoftware()) continue;
        glFlush();
        waitingIndices = 0;
    }
    GlState::AllowAllWrites();
}

void GlDriver::FinishTarget(RenderTexture& target) { TargetOf(target).FinishDrawing(target); }

void GlDriver::DrawShadowMap(const RenderPass& pass, const std::vector<GlRun>& casters) {
    const PassLighting::Shadows& shadows = *pass.lighting.shadows;
    if (!m_shadowMap || m_shadowMap->Size() != shadows.mapSize)
        m_shadowMap = std::make_unique<GlShadowMap>(shadows.mapSize);
    m_shadowMap->BeginDrawing();
    for (const GlRun& run : casters) Draw(pass, run, shadows.worldToClip, true);
    m_shadowMap->EndDrawing();
}

uint32_t GlDriver::Draw(const RenderPass& pass, const GlRun& run, const Mat4& worldToClip, bool asShadow) {
    const DrawCall& call = *run.call;
    const Shader& shader = *call.shader;
    const GlLighting light(pass.lighting, call, run.bounds);
    ShaderVariant variant = VariantFor(pass, run, light, asShadow);

    GlMesh& mesh = GlMesh::Of(*call.geometry, m_life);
    const GlMesh* morphTarget = call.morphTarget ? &GlMesh::Of(*call.morphTarget, m_life) : nullptr;
    const bool elsewhere = asShadow && m_shadowMap->HasOwnContext();
    if (elsewhere || morphTarget) {
        mesh.BindAnew(m_newArrays[elsewhere], morphTarget, run.indexBuffer);
    } else {
        mesh.Bind(run.indexBuffer);
    }
    SubMesh range = run.range;
    if (IsSoftware() && CanBeSifted(pass, run)) {
        const Cull cull = call.state.Over(shader.passes.front().state).cull.value_or(Cull::Back);
        range = mesh.BindSifted(*call.geometry, run.indexBuffer, range,
                                {.localToClip = worldToClip * call.matrix,
                                 .dropsBackFaces = cull == Cull::Back,
                                 .depthOnly = variant.depthOnly});
    }
    if (range.indexCount == 0) return 0;

    const Vec3 x(call.matrix[0]), y(call.matrix[1]), z(call.matrix[2]);
    const float handedness = glm::dot(glm::cross(x, y), z) < 0 ? -1 : 1;
    glFrontFace(handedness < 0 ? GL_CCW : GL_CW);

    const int firstPass = std::max(call.pass, 0);
    const int pastLastPass = asShadow || call.pass >= 0 ? firstPass + 1 : static_cast<int>(shader.passes.size());
    for (variant.pass = firstPass; variant.pass < pastLastPass; ++variant.pass) {
        GlProgram* program = ProgramOf(shader, variant);
        if (!program) continue;
        RenderState state = call.state.Over(shader.passes[variant.pass].state);
        if (pass.kind == RenderPass::Kind::Flat) state = kFlatState.Over(state);
        GlState::Apply(asShadow ? kCasterState.Over(state) : state);

        program->Use();
        program->Set(kLocalToWorld, call.matrix);
        program->Set(kNormalToWorld, glm::mat3(glm::cross(y, z), glm::cross(z, x), glm::cross(x, y)) * handedness);
        program->Set(kWorldToClip, worldToClip);
        light.SendTo(*program);
        SendValues(*program, pass, call);

        const bool lines = call.geometry->topology == MeshData::Topology::Lines;
        glDrawElements(lines ? GL_LINES : GL_TRIANGLES, range.indexCount, GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(range.firstIndex * sizeof(uint32_t)));
    }
    return range.indexCount;
}

void GlDriver::SendValues(GlProgram& program, const RenderPass& pass, const DrawCall& call) {
    program.Set(kWorldToView, pass.worldToView);
    program.Set(kEye, pass.eye);
    program.Set(kTime, pass.time);
    program.Set(kViewport, pass.viewport);
    program.Set(kTint, call.tint);

    for (GlProgram::Uniform& uniform : program.Uniforms()) {
        if (uniform.unit >= 0) glActiveTexture(GL_TEXTURE0 + uniform.unit);
        if (uniform.type == GL_SAMPLER_2D_SHADOW) {
            if (m_shadowMap) m_shadowMap->BindAsTexture();
        } else if (uniform.unit >= 0) {
            BindTexture(call.TextureFor(uniform.name, pass.globals), pass);
        } else if (uniform.texelSizeOf) {
            const Texture* texture = call.TextureFor(*uniform.texelSizeOf, pass.globals);
            const Vec2 size = texture ? texture->Size() : Vec2(1);
            GlProgram::Send(uniform, Vec4(1.f / size, size));
        } else if (uniform.name == kClipToWorld) {
            GlProgram::Send(uniform, glm::inverse(pass.projection * Mat4(glm::mat3(pass.worldToView))));
        } else if (!uniform.isEngines) {
            const ShaderValues::Entry* entry = call.FindEntry(uniform.name, pass.globals);
            GlProgram::Send(uniform, entry ? entry->vector : Vec4());
        }
    }
}

void GlDriver::BindTexture(const Texture* texture, const RenderPass& pass) {
    if (!texture) texture = m_white.get();
    // One that nothing has drawn into is clear, and none can be read while it is drawn into.
    if (texture->IsRenderTexture() && (!GlResource::In<GlTexture>(texture->gpu) || texture == pass.target.get()))
        texture = m_clear.get();
    if (!GlResource::In<GlTexture>(texture->gpu)) texture->gpu = std::make_unique<GlTexture>(m_life);
    GlResource::In<GlTexture>(texture->gpu)->Bind(*texture, pass.textureLimit);
}

GlProgram* GlDriver::ProgramOf(const Shader& shader, const ShaderVariant& variant) {
    if (!GlResource::In<GlShader>(shader.gpu)) shader.gpu = std::make_unique<GlShader>(m_life);
    return GlResource::In<GlShader>(shader.gpu)->Program(shader, variant);
}

GlTexture& GlDriver::TargetOf(RenderTexture& target) {
    if (GlTexture* known = GlResource::In<GlTexture>(target.gpu)) return known->PrepareDrawing(), *known;
    target.gpu = std::make_unique<GlTexture>(m_life, target, target.Options());
    GlTexture& made = *GlResource::In<GlTexture>(target.gpu);
    GlState::AllowAllWrites();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    made.FinishDrawing(target);
    return made;
}

void GlDriver::ReadPixels(RenderTexture& target, std::span<uint8_t> rgba) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, TargetOf(target).ReadBuffer());
    glReadPixels(0, 0, target.Width(), target.Height(), GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
}

void GlDriver::CopyToWindow(RenderTexture& target, int width, int height) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, TargetOf(target).ReadBuffer());
    GlState::CopyToWindow({target.Width(), target.Height()}, {width, height});
}

// Stands in for the system's function in the whole program, so also in the libraries that it loads.
//
// The software driver frees a drawing's mutex once the drawing is done, though the thread that did the last of it may
// not have let go of the mutex yet. If a busy machine stops that thread just then, it later writes into memory that is
// somebody else's: the game died anywhere, or stood still. So whoever destroys a mutex first waits until it is let go.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds kLongestWait{1};  // its holder may be the one who destroys it
    const Clock::time_point giveUp = Clock::now() + kLongestWait;
    int taken = pthread_mutex_trylock(mutex);
    for (; taken == EBUSY && Clock::now() < giveUp; taken = pthread_mutex_trylock(mutex)) std::this_thread::yield();
    if (taken == 0 || taken == EOWNERDEAD) pthread_mutex_unlock(mutex);

    // Not kept in a static: a library that is just being loaded may come here too, and the two locks would cross.
    void* const systemsOwn = dlsym(RTLD_NEXT, "pthread_mutex_destroy");
    return reinterpret_cast<decltype(&pthread_mutex_destroy)>(systemsOwn)(mutex);
}
