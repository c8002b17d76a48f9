/*
 * Checks that a purchase outlives the end of the game in the middle of it, with nothing lost and
 * nothing given twice. The first test copies the data folder again and again during one purchase,
 * then starts a new world from each copy it kept and compares the player's wealth with that before
 * or after the purchase. The second carries one folder through a row of interrupted purchases and
 * compares the gold with the count in the store's file. Copies are made while the world still
 * lives, because an orderly end could write more.
 */
#include <cstdlib>
#include <filesystem>
#include <memory>

#include "engine/core/Files.h"
#include "game/services/simulated/SimulatedServices.h"
#include "tests/game/services/purchases/PurchaseWorld.h"

namespace killed_game_test {

namespace fs = std::filesystem;

// What was on the disk at every moment at which the game could have been killed.
class Moments {
public:
    // Keeps a copy only if one of the compared files has changed since the last one, so a hundred
    // quiet frames add nothing.
    void Note(const std::string& dataFolder) {
        auto copy = std::make_unique<TemporaryFolder>();
        constexpr auto kWhole = fs::copy_options::recursive | fs::copy_options::overwrite_existing;
        fs::copy(dataFolder, copy->Path(), kWhole);
        if (!m_folders.empty() && Contents(*copy) == Contents(*m_folders.back())) return;
        if (!m_folders.empty() &&
            KnowsPurchase(*m_folders.back())) {  // the store writes down last that the game has taken what it bought
            // Both files may have changed between two notes. This builds the state in between: the
            // new saved game beside the store file of the previous copy.
            auto between = std::make_unique<TemporaryFolder>();
            fs::copy(copy->Path(), between->Path(), kWhole);
            fs::copy(StoreFile(*m_folders.back()), StoreFile(*between), kWhole);
            m_folders.push_back(std::move(between));
        }
        m_folders.push_back(std::move(copy));
    }
    const std::vector<std::unique_ptr<TemporaryFolder>>& Folders() const { return m_folders; }
    static bool KnowsPurchase(const TemporaryFolder& folder) {
        // A missing file counts as "0", which means that nothing has been bought yet.
        return !Files::Read(StoreFile(folder)).value_or("0").starts_with('0');
    }

private:
    static std::string StoreFile(const TemporaryFolder& folder) { return folder.Path() + "/simulated-store.txt"; }
    // A missing file reads as an empty one, and the line break keeps the end of one file apart
    // from the start of the next.
    static std::string Contents(const TemporaryFolder& folder) {
        std::string all;
        for (const char* name : {"/savedata.dat", "/simulated-store.txt", "/preferences.txt"})
            all += Files::Read(folder.Path() + name).value_or("") + '\n';
        return all;
    }

    std::vector<std::unique_ptr<TemporaryFolder>> m_folders;
};

// What the two tested products change: the gold pack adds gold, the pass adds tokens and pending
// rewards.
struct Wealth {
    int gold, tokens;
    size_t rewards;
    bool operator==(const Wealth&) const = default;
    static Wealth Now() {
        const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
        return {player.GetCurrency(ECurrencyType::Hard), player.GetVIPTokens(),
                ZRStoreManager::GetInstance().PendingLocalRewards().size()};
    }
};

TEST(KilledGame, WhateverWasPaidForIsThereExactlyOnce) {
    for (const char* product : {"gold_medium", "monthly_pass"}) {
        Moments moments;
        Wealth before{}, after{};
        {
            TestWorld world;
            const auto note = [&] { moments.Note(world.GetEngine().DataFolder()); };
            ActionWorld::OpenFrontEnd();
            PlayLines("service store succeed \n wait 4");
            // Without this save, the first copy could not bring back the wealth that is noted in
            // the next line.
            GameData::GetInstance().SaveGameNow();
            before = Wealth::Now();
            note();
            // The callbacks take copies within a frame, at points that the loop below, which notes
            // only after whole frames, would miss.
            UIPurchaseHelper::PushPostPurchaseAction(note, note);
            const Subscription passBought = ZRStoreManager::GetInstance().OnPurchaseCompleted.Listen(note);
            if (product == ZRStoreManager::c_monthlyPassKey)
                ZRStoreManager::GetInstance().purchaseProduct(product, 1);
            else
                UIActions::ShopPurchase(product);
            for (int frame = 0; frame < 100; ++frame, note()) world.Step();
            after = Wealth::Now();
        }
        // If the purchase did nothing, both expected values would be equal and the comparisons
        // below would prove nothing.
        EXPECT_FALSE(before == after);
        EXPECT_GE(moments.Folders().size(), 3u);
        int arrived = 0;
        for (const auto& folder : moments.Folders()) {
            TestWorld world({.dataFolder = folder->Path()});
            SimulatedServices::Make();
            GameData::GetInstance();
            // Time for the store to hand over again what the saved game had not yet taken.
            world.Play(2.5f);
            // The store's file decides what is right: if it knows of the purchase the player must
            // have everything, otherwise nothing of it.
            EXPECT_TRUE(Wealth::Now() == (Moments::KnowsPurchase(*folder) ? after : before))
                << product << ", moment " << arrived;
            ++arrived;
        }
    }
}

// One career: the game ends a frame later each time, over the whole way from the buy button to the last OK.
TEST(KilledGame, AHundredTimesInARowLosesAndDoublesNothing) {
    // The kills run twice through the frames 0 to 49: kill 73, for example, ends the game after 73
    // % 50 = 23 frames.
    constexpr int kKills = 100, kFramesOfTheWay = 50;
    auto folder = std::make_unique<TemporaryFolder>();
    // The folder is captured by reference because each round replaces it, so every start continues
    // from the latest copy. The caller must hold on to the world that is returned.
    const auto start = [&folder] {
        auto world = std::make_unique<TestWorld>(EngineOptions{.dataFolder = folder->Path()});
        SimulatedServices::Make();
        GameData::GetInstance();
        PlayLines("service store succeed");
        EXPECT_TRUE(world->PlayUntil([] { return ZRIAPs::GetInstance().CanPurchase(); }));
        return world;
    };
    const int goldAtFirst = [&] {
        const auto world = start();
        GameData::GetInstance().SaveGameNow();
        return Wealth::Now().gold;
    }();
    for (int kill = 0; kill < kKills; ++kill) {
        const auto world = start();
        ZRIAPs& purchases = ZRIAPs::GetInstance();
        EXPECT_TRUE(purchases.PurchaseProduct(
            *purchases.GetItem("gold_medium"), [](const auto&) {}, [] {}));
        world->Step(kill % kFramesOfTheWay);
        auto left = std::make_unique<TemporaryFolder>();  // before the game can end in good order
        fs::copy(folder->Path(), left->Path(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        // The next round starts from the copy, so whatever this world writes while it ends is no
        // part of it.
        folder = std::move(left);
    }
    const auto world = start();
    world->Play(2.5f);
    // The store's file begins with the number of purchases paid for, and `atoi` reads just that.
    const int paid = std::atoi(Files::Read(folder->Path() + "/simulated-store.txt").value_or("0").c_str());
    // 100 * 9 / 10 is 90, so at least 91 purchases must have been paid for; otherwise the test
    // would hardly have interrupted any.
    EXPECT_GT(paid, kKills * 9 / 10);  // in the first frames nothing has been paid yet
    // With 95 paid and 600 gold in a pack, the gain must be exactly 57000: less means a lost pack,
    // more a doubled one.
    EXPECT_EQ(Wealth::Now().gold, goldAtFirst + paid * PurchaseWorld::Pack("gold_medium").HardCurrency);
}

}  // namespace killed_game_test
