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

void PassQueue::DropUnseen() {
    DropWhereNobodyLooks();
    DropPaintedOver();
}

// Only the passes themselves still hold such a target.
void PassQueue::DropWhereNobodyLooks() {
    m_drawings.clear();
    for (const Waiting& waiting : m_waiting) m_drawings.emplace_back(waiting.pass->target.get(), waiting.pass.get());
    std::ranges::sort(m_drawings);
    m_drawings.erase(std::ranges::unique(m_drawings).begin(), m_drawings.end());

    for (auto first = m_drawings.begin(); first != m_drawings.end();) {
        const RenderTexture* target = first->first;
        const auto last = std::find_if(first, m_drawings.end(), [=](const auto& each) { return each.first != target; });
        if (last - first == first->second->target.use_count())
            std::erase_if(m_waiting, [=](const Waiting& waiting) { return waiting.pass->target.get() == target; });
        first = last;
    }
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
    DropUnseen();
    std::vector<std::shared_ptr<const RenderPass>> passes;
    for (Waiting& waiting : m_waiting) passes.push_back(std::move(waiting.pass));
    m_waiting.clear();
    return passes;
}
