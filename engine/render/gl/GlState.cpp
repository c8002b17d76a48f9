#include "engine/render/gl/GlState.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace {

// Compare's members stand in OpenGL's order.
GLenum GlCompareOf(Compare compare) { return GL_NEVER + static_cast<GLenum>(compare); }

void Switch(GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); }

// The target's alpha is how much of it is covered: light that is added covers nothing.
void ApplyBlend(Blend blend) {
    Switch(GL_BLEND, blend != Blend::Off);
    switch (blend) {
    case Blend::Off: return;
    case Blend::Alpha: return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    case Blend::Premultiplied: return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    case Blend::Additive: return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    case Blend::Add: return glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    case Blend::Multiply: return glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
    case Blend::Screen: return glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_COLOR, GL_ZERO, GL_ONE);
    }
}

glm::ivec4 WholePixels(const Rect& rect) {
    const auto whole = [](float value) { return Math::RoundToInt(Math::Clamp(value, -1e6f, 1e6f)); };
    const int left = whole(rect.x), bottom = whole(rect.y);
    return {left, bottom, std::max(0, whole(rect.Max().x) - left), std::max(0, whole(rect.Max().y) - bottom)};
}

}  // namespace

void GlState::Apply(const RenderState& state) {
    ApplyBlend(state.blend.value_or(Blend::Off));

    const Compare depthTest = state.depthTest.value_or(Compare::LessEqual);
    const bool depthWrite = state.depthWrite.value_or(true);
    Switch(GL_DEPTH_TEST, depthTest != Compare::Always || depthWrite);
    glDepthFunc(GlCompareOf(depthTest));
    glDepthMask(depthWrite);
    const float offset = state.depthOffset.value_or(0);
    Switch(GL_POLYGON_OFFSET_FILL, offset != 0);
    glPolygonOffset(offset, offset);

    const Cull cull = state.cull.value_or(Cull::Back);
    Switch(GL_CULL_FACE, cull != Cull::Off);
    glCullFace(cull == Cull::Front ? GL_FRONT : GL_BACK);

    const ColorWrite write = state.colorWrite.value_or(ColorWrite::All);
    const bool rgb = write == ColorWrite::Rgb || write == ColorWrite::All;
    glColorMask(rgb, rgb, rgb, write == ColorWrite::Alpha || write == ColorWrite::All);
}

void GlState::SetViewport(const Rect& pixels) {
    const glm::ivec4 box = WholePixels(pixels);
    glViewport(box.x, box.y, box.z, box.w);
}

void GlState::SetScissor(const Rect& pixels) {
    const glm::ivec4 box = WholePixels(pixels);
    glEnable(GL_SCISSOR_TEST);
    glScissor(box.x, box.y, box.z, box.w);
}

void GlState::AllowAllWrites() {
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
}

void GlState::CopyToWindow(glm::ivec2 size, glm::ivec2 windowSize) {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    AllowAllWrites();
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, windowSize.x, windowSize.y, GL_COLOR_BUFFER_BIT,
                      size == windowSize ? GL_NEAREST : GL_LINEAR);
}
