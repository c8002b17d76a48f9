#include "engine/render/PassQueue.h"

#include <algorithm>

#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"

void PassQueue::Add(std::shared_ptr<const RenderPass> pass) {
    std::vector<const Texture*> inputs;
    const auto note = [&](const std::shared_ptr<Texture>& texture) {
        if (texture && texture->IsRenderTexture()) inputs.push_back(texture.get());
    };
    const auto noteAll = [&](const ShaderValues& values) {
        for (const ShaderValues::Entry& entry : values.Entries()) note(entry.texture);
    };

    if (!pass->calls.empty()) noteAll(pass->globals);
    for (const DrawCall& call : pass->calls) {
        note(call.mainTexture);
        note(call.lightmap);
        noteAll(call.values);
        noteAll(call.material);
    }
    std::erase(inputs, pass->target.get());  // the driver never lets a pass read its own target
    m_waiting.push_back({std::move(pass), std::move(inputs)});
}

void PassQueue::DropPaintedOver() {
    std::vector<const Texture*> paintedOver;
    for (auto waiting = m_waiting.rbegin(); waiting != m_waiting.rend(); ++waiting) {
        const RenderPass& pass = *waiting->pass;
        if (std::ranges::count(paintedOver, pass.target.get())) {
            waiting->pass.reset();
            continue;
        }
        if (pass.CoversTarget() && (pass.clearColor || pass.fillsViewport)) paintedOver.push_back(pass.target.get());
        for (const Texture* input : waiting->inputs) std::erase(paintedOver, input);
    }
    std::erase_if(m_waiting, [](const Waiting& waiting) { return !waiting.pass; });
}

std::vector<std::shared_ptr<const RenderPass>> PassQueue::Take() {
    DropPaintedOver();
    std::vector<std::shared_ptr<const RenderPass>> passes;
    for (Waiting& waiting : m_waiting) passes.push_back(std::move(waiting.pass));
    m_waiting.clear();
    return passes;
}
