/*
 * Draws a random order of the numbers below a count; since it only swaps places, each number stays
 * in exactly once.
 */
#include "game/mission/scripting/SpawnerBase.h"

#include <numeric>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"

void SpawnerBase::Describe(Fields<SpawnerBase>& f) { f.Base<Component>(); }

std::vector<int> SpawnerBase::ShuffledNumbers(int count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    for (int& number : numbers) std::swap(number, numbers[SharedRandom::Range(0, count)]);
    return numbers;
}
