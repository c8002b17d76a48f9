#pragma once

#include "engine/math/Geometry.h"
#include "engine/render/Mesh.h"

class ModelDice;
class ModelElement;
struct Solid;

// Moves each point by up to that many metres. Points that lay together stay together.
void Roughen(Solid& solid, float metres, ModelDice& dice);

// The painted triangles of a shape. `up` is the model's, in the solid's space. Textures repeat every four metres.
MeshData PaintFacets(const Solid& solid, const ModelElement& element, Vec3 up, ModelDice& dice);

// Where a point lies, seen from the side that `normal` faces most: upright, and not mirrored.
Vec2 ProjectFromSide(Vec3 point, Vec3 normal);
