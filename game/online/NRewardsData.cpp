#include "game/online/NRewardsData.h"

#include "game/foundation/data/Invariant.h"

int NRewardsData::GetItemGenerationSeed() const {
    if (const size_t mark = RewardTimeStampRef.find('_'); mark != std::string::npos) {
        const size_t end = RewardTimeStampRef.find('_', mark + 1);
        const std::string number = RewardTimeStampRef.substr(mark + 1, end == std::string::npos ? end : end - mark - 1);
        if (const std::optional<int> seed = Invariant::ParseInt(number)) return *seed;
    }
    return Invariant::ParseInt(RewardTimeStampRef).value_or(-1);
}
