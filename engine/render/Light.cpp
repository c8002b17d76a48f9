#include "engine/render/Light.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace {

struct RunningLights {
    std::vector<Light*> lights;
};

}  // namespace

void Light::Describe(Fields<Light>& f) {
    f.Base<Component>();
    FIELD(kind);
    FIELD(color);
    FIELD(intensity);
    FIELD(range);
    FIELD(shadows);
    FIELD(shadowStrength);
    FIELD(layers);
}

const std::vector<Light*>& Light::All() { return PerRun<RunningLights>().lights; }

void Light::OnEnabled() { PerRun<RunningLights>().lights.push_back(this); }

void Light::OnDisabled() { std::erase(PerRun<RunningLights>().lights, this); }
