/*
 * Measures the shop in two places: the upkeep that runs in each frame, and the opening of a page
 * with forty packs. Both fill the shop through Stock with a list made here, so the load does not
 * depend on the size of the real catalogue.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/services/simulated/SimulatedServices.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/game/ui/actions/ActionWorld.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

// What the shop costs in every frame of the front end: a hundred products, a third of them timed offers.
static void ShopInEachFrame(benchmark::State& state) {
    TestWorld world;
    SimulatedServices::Make();
    GameData::GetInstance();
    world.Play(1);
    std::vector<AS_IAPItem> packs = GameData::GetInstance().IAPCollection()->IAPList;
    while (packs.size() < 100) {
        // Copies earlier packs in turn: with 45 in the list, number 15 is copied and becomes
        // "pack_46". The new StoreID keeps the copies apart. The catalogue has to hold at least 30
        // packs for the index to be valid.
        packs.push_back(packs[packs.size() % 30]);
        packs.back().StoreID = fmt::format("pack_{}", packs.size());
    }
    // Indices 0, 3, 6 and so on to 99: 34 of a hundred.
    for (size_t i = 0; i < packs.size(); i += 3) {
        packs[i].Expires = packs[i].UnlockedAtFirstPlay = true;
        packs[i].ExpiryDuration = 1000;
    }
    Stock(std::move(packs));
    const auto frame = [] {
        ZRIAPs::GetInstance().Update();
        IAPSaleManager::GetInstance().RemoveExpiredSales();
        IAPPackManager::CheckForExpiredDeals();
    };
    for (auto _ : state) frame();
    // Counted in one extra frame after the loop, so that the counting does not weigh on the time.
    state.counters["allocations"] = static_cast<double>(Allocations::During(frame));
}
BENCHMARK(ShopInEachFrame)->Unit(benchmark::kMicrosecond);

// The row of packs is made and measured in the frame in which its page opens.
static void RowOfFortyPacks(benchmark::State& state) {
    TestWorld world;
    ActionWorld::OpenFrontEnd();
    std::vector<AS_IAPItem> packs;
    for (int i = 0; i < 40; ++i) {
        packs.push_back(PackForGold(fmt::format("pack_{}", i), 1));
        packs.back().Type = AS_IAPItem::IAPType::CosmeticBundle;
    }
    Stock(std::move(packs));
    UIScreen_ShopPackDetails::SetFilter_CosmeticBundles();
    ActionWorld::Visit({"ShopPackDetails"});
    auto& page = dynamic_cast<UIScreen_ShopPackDetails&>(*ZRUIScreenManager::GetInstance().GetCurrentScreen());
    for (auto _ : state) {
        // The page is already open from the visit, so a pass closes it first and leaves it open
        // for the next. The time covers both.
        page.Exit();
        page.Enter();
    }
}
BENCHMARK(RowOfFortyPacks)->Unit(benchmark::kMillisecond);
