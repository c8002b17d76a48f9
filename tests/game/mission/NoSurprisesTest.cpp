#include <gmock/gmock.h>

#include "tests/support/Journey.h"

namespace no_surprises_test {
namespace {

struct AFight : testing::TestWithParam<Journey::Goal> {};

// What fails here would be a stall in play. docs/missions.md says how a thing is made ready before the fight.
TEST_P(AFight, ReadsNoFileAndMeetsNoPoolForTheFirstTime) {
    Journey journey(GetParam());
    EXPECT_THAT(journey.PlayToTheEnd([&] { journey.Step(); }).firstMet,
                testing::ContainerEq(std::vector<std::string>()));
}

INSTANTIATE_TEST_SUITE_P(Missions, AFight,
                         testing::Values(Journey::Goal{"FD01"}, Journey::Goal{"RS01"}, Journey::Goal{"RS02"},
                                         Journey::Goal{"RS03"}, Journey::Goal{"RS04"}, Journey::Goal{"HB01"},
                                         Journey::Goal{"HB02"}, Journey::Goal{"PL01", "HB"}, Journey::Goal{"MP01"}),
                         [](const auto& run) { return run.param.level; });

}  // namespace
}  // namespace no_surprises_test
