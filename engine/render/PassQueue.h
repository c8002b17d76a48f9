#pragma once

#include <memory>
#include <utility>
#include <vector>

class RenderTexture;
class Texture;
struct RenderPass;

// The drawing that has been asked for and not yet carried out. It forgets whatever is painted over before anything has
// read it, or lies on a target that is gone, so that after any number of frames it holds only what the targets' present
// pixels depend on.
class PassQueue {
public:
    void Add(std::shared_ptr<const RenderPass> pass);
    void DropUnseen();
    std::vector<std::shared_ptr<const RenderPass>> Take();
    size_t Size() const { return m_waiting.size(); }

private:
    struct Waiting {
        std::shared_ptr<const RenderPass> pass;
        std::vector<const Texture*> inputs;  // the render textures that it may read
    };

    void DropPaintedOver();
    void DropWhereNobodyLooks();

    std::vector<Waiting> m_waiting;
    std::vector<std::pair<const RenderTexture*, const RenderPass*>> m_drawings;  // scratch
};
