#include <gmock/gmock.h>

#include "tests/support/Journey.h"
#include "tests/support/MissionWorld.h"

namespace no_surprises_test {
namespace {

std::vector<Journey::Goal> AllFights() {
    std::vector<Journey::Goal> fights = {{"PL01", "HB"}, {"MP01"}};
    for (const std::string mission : kMissions)
        if (mission.ends_with(" Story")) fights.push_back({mission.substr(0, mission.find(' '))});
    return fights;
}

struct NoSurprises : testing::TestWithParam<Journey::Goal> {};

// What fails here would be a stall in play. docs/missions.md says how a thing is made ready before the fight.
TEST_P(NoSurprises, AFightReadsNoFileAndMeetsNoPoolForTheFirstTime) {
    Journey journey(GetParam());
    EXPECT_THAT(journey.PlayToTheEnd([&] { journey.Step(); }).firstMet,
                testing::ContainerEq(std::vector<std::string>()));
}

INSTANTIATE_TEST_SUITE_P(Missions, NoSurprises, testing::ValuesIn(AllFights()),
                         [](const auto& run) { return run.param.level; });

}  // namespace
}  // namespace no_surprises_test
