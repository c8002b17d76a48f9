#pragma once

#include <memory>

#include "engine/render/Renderer.h"

class Sprite;

// A sprite in the scene, in its object's x and y with its pivot at the object. It reads right from -z, and is mirrored
// from behind.
class SpriteRenderer final : public Renderer {
public:
    static void Describe(Fields<SpriteRenderer>& f);

    Bounds WorldBounds() const override;
    void Submit(DrawList& list) override;

    std::shared_ptr<Sprite> sprite;
    float unitsPerMetre = 100;  // of the sprite's own size

private:
    std::string_view DefaultMaterial() const override { return "Transparent"; }
    Rect LocalRect() const;
};
