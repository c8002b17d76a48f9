#pragma once

namespace Allocations {

long Count();  // how often this thread has called `new`, in all benchmarks so far

}  // namespace Allocations
