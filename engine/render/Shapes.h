#pragma once

#include <memory>

class Mesh;
struct AssetFile;

// The plain meshes that need no model. A ".shape" file names one: <shape kind="Cube"/>.
std::shared_ptr<Mesh> ReadShape(const AssetFile& file);
