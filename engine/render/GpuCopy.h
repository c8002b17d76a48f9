#pragma once

#include <memory>

// What the graphics driver keeps of a mesh, a texture or a shader. It is made when first drawn and goes with its owner.
class GpuResource {
public:
    virtual ~GpuResource() = default;
};
using GpuCopy = std::unique_ptr<GpuResource>;
