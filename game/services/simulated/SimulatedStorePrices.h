#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"

template <class T>
class Fields;

// What the simulated store asks for each product of the catalogue. One that is not here is not for sale.
class SimulatedStorePrices final : public DataAsset {
public:
    struct Price {
        static void Describe(Fields<Price>& f);

        std::string ID;  // without a sale level
        int Cents = 0;
        std::string Title;  // a text id; none for a pack of currency, which is called by its amount
    };

    static void Describe(Fields<SimulatedStorePrices>& f);
    static const Price* Find(std::string_view id);

private:
    std::vector<Price> Prices;
};
