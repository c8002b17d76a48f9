#pragma once

#include <memory>
#include <string_view>

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"

// The data asset of that name, kept from its first use to the end of the run; an empty one when it is missing.
template <class T>
T& LoadRegistry(std::string_view name) {
    std::shared_ptr<T>& kept = PerRun<std::shared_ptr<T>>();
    if (!kept) kept = Assets::Load<T>(name);
    if (!kept) kept = std::make_shared<T>();
    return *kept;
}
