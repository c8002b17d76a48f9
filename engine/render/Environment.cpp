#include "engine/render/Environment.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

namespace {

struct RunningEnvironments {
    std::vector<Environment*> environments;
};

}  // namespace

void Environment::Describe(Fields<Environment>& f) {
    f.Base<Component>();
    FIELD(ambientSky);
    FIELD(ambientGround);
    FIELD(fog);
    FIELD(fogColor);
    FIELD(fogStart);
    FIELD(fogEnd);
    FIELD(sky);
    FIELD(skyLow);
    FIELD(skyHigh);
    FIELD(sunGlow);
    FIELD(sunSize);
    FIELD(layers);
}

Environment* Environment::For(LayerMask seen) {
    Environment* latest = nullptr;
    for (Environment* environment : PerRun<RunningEnvironments>().environments)
        if ((environment->layers & seen).bits) latest = environment;
    return latest;
}

void Environment::OnEnabled() { PerRun<RunningEnvironments>().environments.push_back(this); }

void Environment::OnDisabled() { std::erase(PerRun<RunningEnvironments>().environments, this); }
