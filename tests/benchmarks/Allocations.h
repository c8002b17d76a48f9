#pragma once

namespace Allocations {

long Count();  // how often this thread has called `new`, since the program began

long During(const auto& work) {
    const long before = Count();
    work();
    return Count() - before;
}

}  // namespace Allocations
