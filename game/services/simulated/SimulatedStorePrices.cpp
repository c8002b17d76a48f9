#include "game/services/simulated/SimulatedStorePrices.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/foundation/data/Registry.h"

void SimulatedStorePrices::Price::Describe(Fields<Price>& f) {
    FIELD(ID);
    FIELD(Cents);
    FIELD(Title);
}

void SimulatedStorePrices::Describe(Fields<SimulatedStorePrices>& f) {
    f.Base<DataAsset>();
    FIELD(Prices).ItemsNamed("Price");
}

const SimulatedStorePrices::Price* SimulatedStorePrices::Find(std::string_view id) {
    const std::vector<Price>& prices = LoadRegistry<SimulatedStorePrices>("SimulatedStorePrices").Prices;
    const auto found = std::ranges::find(prices, id, &Price::ID);
    return found == prices.end() ? nullptr : &*found;
}
