#pragma once

#include "engine/math/Geometry.h"
#include "engine/render/RenderState.h"

// OpenGL's switches, from ours.
namespace GlState {

void Apply(const RenderState& state);
void SetViewport(const Rect& pixels);
void SetScissor(const Rect& pixels);
void AllowAllWrites();                                      // clearing and copying heed the masks too
void CopyToWindow(glm::ivec2 size, glm::ivec2 windowSize);  // what the bound read framebuffer holds

}  // namespace GlState
