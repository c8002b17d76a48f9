#pragma once

#include <memory>
#include <string_view>

#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"

// The one resource of its class, from the file that has its name. It is read once in a run; without the file it has its
// defaults.
template <class Resource>
struct BoundResource {
    static void Init(std::string_view name) {
        if (!ZRXmlResources::Instance().Get(name)) ZRXmlResourceContainer::Load(name);
        const auto loaded = ZRXmlResources::Instance().Find<Resource>(name);
        PerRun<BoundResource>().data = loaded ? loaded : std::make_shared<Resource>();
    }
    static Resource& Get() {
        if (!PerRun<BoundResource>().data) Resource::Init();
        return *PerRun<BoundResource>().data;
    }

    std::shared_ptr<Resource> data;
};
