#pragma once

#include <memory>
#include <vector>

class Texture;
struct RenderPass;

// The drawing that has been asked for and not yet carried out. It forgets whatever is painted over before anything has
// read it, so that after any number of frames it holds only what the targets' present pixels depend on.
class PassQueue {
public:
    void Add(std::shared_ptr<const RenderPass> pass);
    void DropPaintedOver();
    std::vector<std::shared_ptr<const RenderPass>> Take();
    size_t Size() const { return m_waiting.size(); }

private:
    struct Waiting {
        std::shared_ptr<const RenderPass> pass;
        std::vector<const Texture*> inputs;  // the render textures that it may read
    };

    std::vector<Waiting> m_waiting;
};
