/*
 * Works out the simulated players from the seed. Chance gives a rival's character, wargear and
 * look a random source of their own, so the same index brings the same rival again without
 * anything being stored. The list is made whole with OfRun and stays in PerRun; LetRise then ages
 * it in place. MakeKnight builds the equipment when asked, from the level of that moment and the
 * draws that gave the gear score.
 */
#include "game/online/server/ServerRivals.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/PerRun.h"
#include "engine/math/Math.h"
#include "game/foundation/runtime/PickOne.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/online/server/GameServerData.h"

namespace server_rivals {

constexpr float kLowestLevel = 2;
constexpr float kHighestLevel = 60;
constexpr float kMostGrowth = 1.5f;        // that a rival ever adds to the first level, as a share of it
constexpr float kDaysToRise = 120;         // for two thirds of that
constexpr float kGoldenShare = 0.618034f;  // whose multiples, cut to their fraction, spread evenly
constexpr float kChanceOfPVPItem = 0.3f;
constexpr float kChanceOfSpecialLivery = 0.12f;
constexpr int kTriesForItem = 12;

using Qualities = std::array<ItemQuality, kWornSlots.size()>;

// A source for one side of a rival, so that a change of the one leaves the other as it was.
ZRRandom Chance(int index, int side) {
    // Index 3 with Look gives the seed + 23'757 + 2'000'006. No two pairs of index and side share
    // a number: sides lie one or two times 1'000'003 apart, which 7919 does not divide.
    const int seed = GameServerData::GetInstance().RivalSeed;
    return ZRRandom(static_cast<uint32_t>(seed + index * 7919 + side * 1'000'003), true);
}
// The numbers go into the seed, so another order would draw all rivals anew.
enum Side { Character, Wargear, Look };

// The higher the level the better, with some luck in each slot.
Qualities DrawQualities(int index, int level) {
    // The draws do not depend on the level, which merely moves "usual": 1.6 at level 15, 3.2 at
    // level 60. So no slot gets worse as a rival rises. SetAge and MakeKnight must pass the same
    // index and level to get the same qualities.
    ZRRandom random = Chance(index, Wargear);
    const float usual = 3.2f * std::sqrt(static_cast<float>(level) / kHighestLevel) + random.Range(-0.4f, 1.4f);
    Qualities qualities;
    for (ItemQuality& quality : qualities) {
        const int drawn = Math::RoundToInt(usual + random.Range(-0.9f, 0.9f));
        // Both ends are reached. At level 2 the worst luck is 0.58 - 0.4 - 0.9, which rounds to -1
        // and becomes 0.
        quality = static_cast<ItemQuality>(std::clamp(drawn, 0, static_cast<int>(ItemQuality::Mythical)));
    }
    return qualities;
}

// A sum over all worn slots, even one that MakeKnight later leaves empty.
int GearScoreOf(const Qualities& qualities, int level) {
    int total = 0;
    for (const ItemQuality quality : qualities) total += InventoryItem::CalcGearScore(level, quality);
    return total;
}

// Quickly at first, then ever more slowly. The idle hardly gain anything, so a beginner always finds others.
void SetAge(ServerRival& rival, int days) {
    // Counts from the first level, not the present one, so calls may come in any order. With zeal
    // 0.8 and first level 20, 120 days give 20 * (1 + 1.5 * 0.64 * 0.632) = 32.1, cut to 32. Days
    // below zero count as none.
    const float risen = 1 - std::exp(-static_cast<float>(std::max(days, 0)) / kDaysToRise);
    const float growth = 1 + kMostGrowth * rival.zeal * rival.zeal * risen;
    rival.level = static_cast<int>(std::min(static_cast<float>(rival.firstLevel) * growth, kHighestLevel));
    rival.gearScore = GearScoreOf(DrawQualities(rival.index, rival.level), rival.level);
}

void Paint(KnightState& knight, int index) {
    const WargearDatabase* catalogue = WargearDatabase::GetInstance();
    // The knight then keeps the look it was made with.
    if (!catalogue || catalogue->GetLiveries().empty()) return;
    ZRRandom random = Chance(index, Look);
    if (random.Range(0.f, 1.f) < kChanceOfSpecialLivery) {
        const WargearLiveryData& livery = PickOne(catalogue->GetLiveries(), random);
        // Another type of livery falls through to the single colours, so special ones are rarer
        // than the chance says when the catalogue holds other types too.
        if (livery.m_type == WargearLiveryType::Premium) return knight.ApplySpecialLivery(livery.m_id);
    }
    knight.SetPrimaryColor(ItemSlot::None, &PickOne(catalogue->GetPalette(WargearColorUsage::Primary), random));
    knight.SetSecondaryColor(ItemSlot::None, &PickOne(catalogue->GetPalette(WargearColorUsage::Secondary), random));
    knight.m_currentTrimColor = PickOne(catalogue->GetPalette(WargearColorUsage::Trim), random).m_id;
    knight.m_currentEmblem = PickOne(catalogue->GetEmblems(), random).m_id;
    const WargearLiveryData& plain = catalogue->GetLiveries().front();
    if (!plain.m_patternMaps.empty()) knight.m_currentPattern = PickOne(plain.m_patternMaps, random).m_id;
    if (!plain.m_patternLayouts.empty()) knight.m_currentPatternLayout = PickOne(plain.m_patternLayouts, random).m_id;
}

// Friends take the first indexes and bring their own names and levels, while talent and zeal are
// drawn for them as for the others.
ServerRival Make(int index) {
    const GameServerData& data = GameServerData::GetInstance();
    ZRRandom random = Chance(index, Character);
    ServerRival rival{.index = index, .userID = fmt::format("rival-{:03}", index)};
    // The mean of two draws, so middling talents are common and the extremes rare.
    rival.talent = (random.Range(-1.f, 1.f) + random.Range(-1.f, 1.f)) / 2;
    rival.zeal = random.Range(0.25f, 0.95f);
    if (index < std::ssize(data.Friends)) {
        const ServerFriendDef& known = data.Friends[index];
        rival.name = known.Knight;
        rival.ownName = known.Name;
        rival.firstLevel = known.Level;
    } else {
        // Each pair of words comes once, and there are as many beginners as there are old hands.
        const size_t first = static_cast<size_t>(index) % data.FirstNames.size();
        const size_t round = static_cast<size_t>(index) / data.FirstNames.size();
        // With 10 first names, index 23 has first 3 and round 2. The round shifts the last name by
        // one each time, so pairs repeat only after all last names have been used.
        const size_t last = (first * 7 + round) % data.LastNames.size();
        rival.name = data.FirstNames[first] + " " + data.LastNames[last];
        // Levels spread evenly by ratio, not by difference: place 0 gives level 2, and place 0.5
        // gives 2 * sqrt(30), about 11.
        const float place = std::fmod(static_cast<float>(index) * kGoldenShare, 1.f);
        rival.firstLevel = Math::RoundToInt(kLowestLevel * std::pow(kHighestLevel / kLowestLevel, place));
    }
    SetAge(rival, 0);
    return rival;
}

std::vector<ServerRival> MakeAll() {
    const GameServerData& data = GameServerData::GetInstance();
    std::vector<ServerRival> rivals;
    // Make divides by the number of names, so without them there are no rivals at all, not even
    // friends.
    if (data.FirstNames.empty() || data.LastNames.empty()) return rivals;
    for (int index = 0; index < data.RivalCount; ++index) rivals.push_back(Make(index));
    return rivals;
}

// LetRise takes this apart into exactly two parts. Friends and Find hand out pointers into the
// list, so it may change in place but not grow.
struct OfRun {
    std::vector<ServerRival> rivals = MakeAll();
    int days = 0;
};

}  // namespace server_rivals

std::shared_ptr<KnightState> ServerRival::MakeKnight() const {
    using namespace server_rivals;
    ItemGenerator& generator = GameData::GetInstance().GetItemGenerator();
    const Qualities qualities = DrawQualities(index, level);
    ZRRandom random = Chance(index, Wargear);
    auto knight = std::make_shared<KnightState>();
    knight->m_knightName = name;
    knight->m_level = level;
    for (size_t i = 0; i < kWornSlots.size(); ++i) {
        ItemPtr item;
        // Each try goes on with the same source and so draws anew. After twelve failures the slot
        // stays empty.
        for (int tries = 0; !item && tries < kTriesForItem; ++tries)  // not every weapon exists at every level
            item = generator.GenerateItem(kWornSlots[i], qualities[i], level, ItemSubType::None, &random, 0, false,
                                          kChanceOfPVPItem);
        if (item) knight->GetSlot(kWornSlots[i]).PopulateFromItem(std::move(item));
    }
    Paint(*knight, index);
    return knight;
}

const std::vector<ServerRival>& ServerRivals::All() { return PerRun<server_rivals::OfRun>().rivals; }

std::vector<const ServerRival*> ServerRivals::Friends() {
    std::vector<const ServerRival*> friends;
    for (const ServerRival& rival : All())
        if (!rival.ownName.empty()) friends.push_back(&rival);
    return friends;
}

const ServerRival* ServerRivals::Find(std::string_view userID) {
    const auto found = std::ranges::find(All(), userID, &ServerRival::userID);
    return found == All().end() ? nullptr : &*found;
}

void ServerRivals::LetRise(int days) {
    auto& [rivals, daysSoFar] = PerRun<server_rivals::OfRun>();
    // Remembers the new count and compares the old one, so a second call for the same day costs
    // nothing.
    if (std::exchange(daysSoFar, days) == days) return;
    for (ServerRival& rival : rivals) server_rivals::SetAge(rival, days);
}
