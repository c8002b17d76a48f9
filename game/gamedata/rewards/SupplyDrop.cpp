#include "game/gamedata/rewards/SupplyDrop.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>
#include "engine/animation/ClipPlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/LetterCase.h"
#include "engine/core/Log.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyDropLight.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/online/facade/BackEndTime.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/purchases/ZRIAPs.h"

namespace {

constexpr float kLitIntensity = 20;
constexpr float kUpgradeBeginDelay = 1.2f;  // seconds after the orange crate's doors begin to close
constexpr float kUpgradeTime = 1;           // seconds
constexpr float kDowngradeTime = 2;

constexpr std::string_view kCameraSelectClip = "Camera_Select";

bool IsInLastBay(SupplyDrop::ECrate crate) { return crate >= SupplyDrop::ECrate::VIP; }

constexpr TimeSpan kTimeWithoutPreferentialRates = TimeSpan::FromDays(7);  // after a purchase
constexpr int kTokenChances[] = {0, 5, 20, 60, 100, 100};  // by quality: the highest draw of 0 to 99 that wins

// The player's note of them reads "position,count".
struct CratesToCollect {
    int position = -1;
    int count = 0;
};

CratesToCollect ReadCratesToCollect() {
    const std::string_view text = GameData::GetInstance().GetPlayerData().GetSupplyDropCratesToCollect();
    const size_t comma = text.find(',');
    if (comma == text.npos) return {};
    const int position = Invariant::ParseInt(text.substr(0, comma)).value_or(-1);
    const int count = Invariant::ParseInt(text.substr(comma + 1)).value_or(-1);
    return position < 0 || count < 0 ? CratesToCollect{} : CratesToCollect{position, count};
}

bool IsCrateUnlocked(const PremiumCrate& crate) { return GameDataUnlocking::GetLevelUnlocked(crate.UnlockAt); }

bool CanBeGuaranteed(ItemSubType subType, const PremiumCrate& crate) {
    using enum SupplyDrop::ECrate;
    const bool bestCrates = crate.ID >= static_cast<int>(Purple) && crate.ID <= static_cast<int>(Red);
    const bool rareWeapon = subType == ItemSubType::PowerFist || subType == ItemSubType::LightningCannon;
    return GameData::GetInstance().IsItemSubTypeUnlocked(subType) && (bestCrates || !rareWeapon);
}

ItemList BestItemOfEachKind() {
    ItemList items;
    for (const ItemSlot slot : kWornSlots)
        for (int subType = 0; subType < InventoryItem::NumItemSubTypes; ++subType)
            if (ItemPtr best =
                    GameData::GetInstance().GetInventory().FindCurrentBestItem(slot, static_cast<ItemSubType>(subType)))
                items.push_back(std::move(best));
    return items;
}

RewardPtr RollCollectionToken(const PremiumCrate& crate) {
    if (!SupplyDrop::IsFTUECompleted()) return nullptr;
    constexpr SimpleCampaignType kCampaign = SimpleCampaignType::OstrevanKnight_S;
    GameDataSimpleCollectionsManager& collections = GameData::GetInstance().GetSimpleCollectionsData();
    collections.RefreshCollectableTokens();
    if (!collections.HasCollectables(kCampaign)) return nullptr;
    if (SharedRandom::Range(0, 100) > kTokenChances[static_cast<int>(crate.ItemQuality)]) return nullptr;
    return SupplyDrop::CreateNewCollectableTokenReward(static_cast<int>(kCampaign));
}

RewardList DrawCrateContents(const PremiumCrate& crate) {
    GameData& gameData = GameData::GetInstance();
    RewardList rewards = {SupplyDrop::GetGuaranteedItem(crate)};

    std::vector<std::string> tiers;
    if (const int templates = static_cast<int>(crate.RewardTemplates.size()); templates > 0)
        tiers = crate.RewardTemplates[SharedRandom::Range(0, templates - 1)].ItemTiers;
    for (int k = 0; k + 1 < crate.NumberRewards; ++k) {
        if (k == std::ssize(tiers)) {
            Log::Warning(fmt::format("SupplyDropsData: crate {} has more rewards than a template has tiers", crate.ID));
            break;
        }
        rewards.push_back(gameData.GetRewardSystem().GetRewardInstance(crate.RandomItemsRewardSetID, tiers[k],
                                                                       gameData.GetPlayerData().GetCurrentLevel()));
    }
    std::erase(rewards, nullptr);
    return rewards;
}

void RecordCratePurchase(const PremiumCrate& crate, int price, const RewardList& rewards, const RewardPtr& token) {
    const std::string productID = UpperCase(fmt::format("{} supply drop", EnumName(crate.ItemQuality)));
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Supply Drops", productID, crate.CurrencyType, price,
                                                   AnalyticsHelper::CreateProducts(rewards, token)),
        false);
}

}  // namespace

void SupplyDrop::Describe(Fields<SupplyDrop>& f) {
    f.Base<Component>();
    FIELD(m_cameraGreenCrate);
    FIELD(m_cameraBlueCrate);
    FIELD(m_cameraPurpleCrate);
    FIELD(m_cameraVIPCrate);
    FIELD(m_orangeLight);
    FIELD(m_redLight);
    FIELD(m_lightFadeSpeed);
    FIELD(m_light);
    FIELD(m_upgradeBeginSound);
    FIELD(m_upgradeCompleteSound);
    FIELD(m_crates);
    FIELD(m_cameraAnimObj);
    FIELD(m_cameraFollow);
    FIELD(m_lightRotate);
    OPERATION(OnEnter);
    OPERATION(OnExit);
    OPERATION(SelectCrate);
    OPERATION(CollectCrate);
}

void SupplyDrop::OnEnter() {
    Show(ECrate::Red, false);
    if (m_lightRotate && !m_lightRotate->IsRotated()) m_lightRotate->RotateLight();
    CloseAndForgetFocus();
    if (!IsCollectingCrates()) GameDataSimpleCollectionsManager::AwardItemsForCompleteCollections();
}

void SupplyDrop::OnExit() {
    Show(ECrate::VIP, true);
    m_lightFade.Stop();
    if (m_redLight) m_redLight->intensity = 0;
    if (m_orangeLight) m_orangeLight->intensity = kLitIntensity;
    if (m_lightRotate && m_lightRotate->IsRotated()) m_lightRotate->RotateLight();
    CloseAndForgetFocus();
}

void SupplyDrop::Close() {
    if (!Object().IsActive()) return;
    OnExit();
    Object().SetActive(false);
}

void SupplyDrop::CloseAndForgetFocus() {
    if (SupplyDropCrate* focused = CrateOf(m_currentCrate)) focused->CloseCrate();
    Reset();
}

void SupplyDrop::Reset() {
    m_swap.Stop();
    m_currentCrate = ECrate::None;
    m_currentCamera = nullptr;
    m_selectingCrate = false;
    m_collectingCrate = false;
}

void SupplyDrop::SelectCrate(ECrate crate) {
    m_collectingCrate = false;
    if (!CrateOf(crate)) return;
    const bool doorsAreShut = m_currentCrate == ECrate::None || m_swap.IsRunning();
    m_swap.Stop();
    m_currentCamera = CameraPointOf(crate);
    if (doorsAreShut) return OpenWithoutMove(crate);

    m_selectingCrate = true;
    if (crate == m_currentCrate) return;
    if (IsInLastBay(crate) && IsInLastBay(m_currentCrate))
        StartSwap(crate);
    else
        MoveToBay(crate);
}

void SupplyDrop::OpenWithoutMove(ECrate crate) {
    PutInLastBay(crate);
    CrateOf(crate)->OpenDoorLeft();
    SetUpCamera();
    m_currentCrate = crate;
}

void SupplyDrop::MoveToBay(ECrate crate) {
    SupplyDropCrate& from = *CrateOf(m_currentCrate);
    SupplyDropCrate& to = *CrateOf(crate);
    const bool toTheRight = crate > m_currentCrate;
    PutInLastBay(crate);
    if (toTheRight)
        to.OpenDoorRight();
    else
        to.OpenDoorLeft();
    if (from.GetState() != SupplyDropCrate::EState::Closed) {
        if (toTheRight)
            from.CloseDoorLeft();
        else
            from.CloseDoorRight();
    }
    if (m_cameraAnimObj) m_cameraAnimObj->Play(toTheRight ? "Camera_Move_Right" : "Camera_Move_Left");
    m_currentCrate = crate;
}

void SupplyDrop::PutInLastBay(ECrate crate) {
    if (!IsInLastBay(crate)) return;
    Show(ECrate::VIP, crate == ECrate::VIP);
    Show(ECrate::Red, crate == ECrate::Red);
    StartLightFade(crate);
}

void SupplyDrop::StartSwap(ECrate to) {
    CrateOf(m_currentCrate)->CloseDoorRight();
    StartLightFade(to);
    m_swap = StartRoutine(SwapLastBay(to));
    if (to == ECrate::VIP) m_currentCrate = to;
}

Routine SupplyDrop::SwapLastBay(ECrate to) {
    if (to == ECrate::Red) {
        co_await Wait::Seconds(kUpgradeBeginDelay);
        if (m_upgradeBeginSound) m_upgradeBeginSound->Play();
        co_await Wait::Seconds(kUpgradeTime);
        if (m_upgradeCompleteSound) m_upgradeCompleteSound->Play();
    } else {
        co_await Wait::Seconds(kDowngradeTime);
    }
    PutInLastBay(to);
    m_selectingCrate = true;
    if (SupplyDropCrate* crate = CrateOf(to)) crate->OpenDoorRight();
    m_currentCrate = to;
}

void SupplyDrop::StartLightFade(ECrate to) {
    m_lightFade.Stop();  // two fades would hold each other for ever
    m_lightFade = StartRoutine(to == ECrate::Red ? FadeLights(0, kLitIntensity) : FadeLights(kLitIntensity, 0));
}

Routine SupplyDrop::FadeLights(float orange, float red) {
    while (m_orangeLight && m_redLight && (m_orangeLight->intensity != orange || m_redLight->intensity != red)) {
        const float step = m_lightFadeSpeed * Time::Delta();
        m_orangeLight->intensity = Math::MoveTowards(m_orangeLight->intensity, orange, step);
        m_redLight->intensity = Math::MoveTowards(m_redLight->intensity, red, step);
        co_await Wait::NextFrame();
    }
}

void SupplyDrop::CollectCrate() {
    if (SupplyDropCrate* focused = CrateOf(m_currentCrate)) focused->OpenCrate();
    if (m_cameraAnimObj) m_cameraAnimObj->Play(kCameraSelectClip);
    m_selectingCrate = false;
    m_collectingCrate = true;
}

void SupplyDrop::SetUpCamera() {
    if (!m_cameraAnimObj) return;
    // Sampled at once, or the rig would stand a whole bay too far for one frame.
    m_cameraAnimObj->Play("Camera_Origin");
    m_cameraAnimObj->Sample();
    SceneObject& rig = m_cameraAnimObj->Object();
    if (SceneObject* stand = rig.Parent(); stand && m_currentCamera)
        stand->SetPosition({m_currentCamera->Position().x, stand->Position().y, m_currentCamera->Position().z});
    if (m_cameraFollow) m_cameraFollow->SetPosition(rig.Position());
}

SupplyDropCrate::EState SupplyDrop::GetCurrentCrateState() const {
    const SupplyDropCrate* focused = CrateOf(m_currentCrate);
    return focused ? focused->GetState() : SupplyDropCrate::EState::Closed;
}

void SupplyDrop::OnFrame(float) {
    if (!m_cameraAnimObj) return;
    if (m_cameraFollow) m_cameraFollow->SetPosition(m_cameraAnimObj->Object().Position());
    if (m_collectingCrate && !m_cameraAnimObj->IsPlaying(kCameraSelectClip)) {
        m_collectingCrate = false;
        if (!UIScreen_OpenSalvage::EnterSalvageScreen()) m_salvageRefused.Emit();
    }
    if (m_selectingCrate && !m_cameraAnimObj->IsPlaying()) {
        SetUpCamera();
        m_currentCamera = nullptr;
        m_selectingCrate = false;
    }
}

SupplyDropCrate* SupplyDrop::CrateOf(ECrate crate) const {
    const auto index = static_cast<size_t>(crate) - static_cast<size_t>(ECrate::Green);
    return index < m_crates.size() ? m_crates[index].Get() : nullptr;
}

SceneObject* SupplyDrop::CameraPointOf(ECrate crate) const {
    switch (crate) {
    case ECrate::Green: return m_cameraGreenCrate;
    case ECrate::Blue: return m_cameraBlueCrate;
    case ECrate::Purple: return m_cameraPurpleCrate;
    case ECrate::VIP:
    case ECrate::Red: return m_cameraVIPCrate;
    case ECrate::None: break;
    }
    return nullptr;
}

void SupplyDrop::Show(ECrate crate, bool shown) const {
    if (const SupplyDropCrate* bay = CrateOf(crate)) bay->Object().SetActive(shown);
}

bool SupplyDrop::IsFTUECompleted() { return GameData::GetInstance().GetPlayerData().IsPurchasedFirstPremiumCrate(); }

std::vector<const PremiumCrate*> SupplyDrop::GetAvailableCrates() {
    std::vector<const PremiumCrate*> crates;
    for (const PremiumCrate& crate : SupplyDropsData::Get().PremiumCrates)
        if (!crate.IsFree && IsCrateUnlocked(crate)) crates.push_back(&crate);
    return crates;
}

bool SupplyDrop::IsAnyCrateAvailable() {
    return std::ranges::any_of(SupplyDropsData::Get().PremiumCrates, IsCrateUnlocked);
}

bool SupplyDrop::IsSupplyDropAvailable() {
    return GameData::GetInstance().GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard) &&
           IsAnyCrateAvailable();
}

bool SupplyDrop::IsUsePreferentialRates() {
    if (!IsFTUECompleted() || !ZRIAPs::GetInstance().APurchaseHasBeenMade()) return true;
    const DateTime last = ZRIAPs::GetInstance().GetLastPurchaseDate();
    return BackEndTime::GetCurrentSyncedUTCTime() - last >= kTimeWithoutPreferentialRates ||
           BackEndTime::IsImpossiblyLate(last);
}

const PremiumCrate* SupplyDrop::GetFreePremiumCrate(const PremiumCrate& crate) {
    for (const PremiumCrate& other : SupplyDropsData::Get().PremiumCrates)
        if (other.IsFree && other.ID == crate.ID) return &other;
    return nullptr;
}

bool SupplyDrop::IsCosmeticsRewardsAvailable(const PremiumCrate& crate) {
    const RewardSystem& system = GameData::GetInstance().GetRewardSystem();
    const RewardSet* set = system.GetRewardSet(crate.RandomItemsRewardSetID);
    return set && std::ranges::any_of(set->GetAllRewardDef(), [&](const auto& def) {
               return dynamic_cast<RewardDefCustomisation*>(def.get()) &&
                      IsCosmeticRewardsAvailable(system.GetRewardSet(def->GetSubset()));
           });
}

bool SupplyDrop::IsCosmeticRewardsAvailable(const RewardSet* set) {
    return set && std::ranges::any_of(set->GetAllRewardDef(), [](const auto& def) {
               auto* cosmetic = dynamic_cast<RewardDefCustomisation*>(def.get());
               return cosmetic &&
                      !GameData::GetInstance().GetUnlockDefs().GetUnlockDef(cosmetic->GetUnlockId()).IsUnlocked();
           });
}

std::string SupplyDrop::GetCrateTitleStringID(ItemQuality quality) {
    return fmt::format("STR_SUPPLY_DROP_CRATE_TITLE_Q{}", static_cast<int>(quality));
}

std::string SupplyDrop::GetCrateTitle(ItemQuality quality) { return GameText::Get(GetCrateTitleStringID(quality)); }

std::string SupplyDrop::GetDescription(ItemQuality quality) {
    return GameText::Format(fmt::format("STR_SUPPLY_DROP_DESC_Q{}", static_cast<int>(quality)),
                            InventoryItem::GetStyledTextColor(InventoryItem::GetQualityColor(quality)));
}

void SupplyDrop::AwardRewards(const PremiumCrate& premiumCrate, int packIndex, bool isFreeCrate) {
    const PremiumCrate* freeCrate = isFreeCrate ? GetFreePremiumCrate(premiumCrate) : nullptr;
    const PremiumCrate& crate = freeCrate ? *freeCrate : premiumCrate;

    const RewardPtr token = RollCollectionToken(crate);
    const RewardList rewards = DrawCrateContents(crate);
    if (token) token->Award(ItemCrateType::Bonus);
    for (const RewardPtr& reward : rewards) reward->Award(ItemCrateType::Bonus);

    const bool hasPrice = !isFreeCrate && packIndex >= 0 && packIndex < std::ssize(crate.PremiumPacks);
    RecordCratePurchase(crate, hasPrice ? crate.PremiumPacks[packIndex].Cost : 0, rewards, token);
}

RewardPtr SupplyDrop::GetGuaranteedItem(const PremiumCrate& crate) {
    const GameData& gameData = GameData::GetInstance();
    const RewardSystem& system = gameData.GetRewardSystem();
    const ItemList bestItems = BestItemOfEachKind();
    float totalGearScore = 0;
    for (const ItemPtr& item : bestItems) totalGearScore += static_cast<float>(item->CalcGearScore());

    const auto weigh = [&](RewardDefItem& def) {
        if (!CanBeGuaranteed(def.GetItemSubType(), crate)) return def.SetWeight(0);
        const auto best = std::ranges::find(bestItems, def.GetItemSubType(), &InventoryItem::GetSubType);
        const bool owned = best != bestItems.end() && totalGearScore > 0;
        def.SetWeight(owned ? std::abs(static_cast<float>((*best)->CalcGearScore()) / totalGearScore - 1) : 1);
        def.SetQuality(crate.ItemQuality);
    };
    if (const RewardSet* set = system.GetRewardSet(crate.GuaranteedItemsRewardSetID))
        for (const auto& def : set->GetAllRewardDef())
            if (auto* item = dynamic_cast<RewardDefItem*>(def.get())) weigh(*item);
    return system.CreateRewardInstance(crate.GuaranteedItemsRewardSetID, {},
                                       gameData.GetPlayerData().GetCurrentLevel());
}

RewardPtr SupplyDrop::CreateNewCollectableTokenReward(int type) {
    const std::string& token =
        GameData::GetInstance().GetSimpleCollectionsData().GetTokenReference(static_cast<SimpleCampaignType>(type));
    return std::make_shared<RewardInstance>("Collectable_" + token, 0, 1, -1);
}

int SupplyDrop::GetCratesToCollect() { return ReadCratesToCollect().count; }

int SupplyDrop::GetPurchasedPremiumCrateID() {
    const int storedPosition = ReadCratesToCollect().position;
    const std::optional<int> id = Invariant::ParseInt(GameData::GetInstance().GetPlayerData().GetSupplyDropCrateID());
    if (storedPosition < 0 || !id) return storedPosition;
    // A crate that was unlocked since the purchase may have moved it along.
    const std::vector<const PremiumCrate*> crates = GetAvailableCrates();
    const auto found = std::ranges::find(crates, *id, &PremiumCrate::ID);
    return found != crates.end() ? static_cast<int>(found - crates.begin()) : storedPosition;
}

void SupplyDrop::SetCratesToCollect(int position, int amount) {
    const std::vector<const PremiumCrate*> crates = GetAvailableCrates();
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    player.SetSupplyDropCratesToCollect(fmt::format("{},{}", position, amount));
    player.SetSupplyDropCrateID(position >= 0 && position < std::ssize(crates) ? std::to_string(crates[position]->ID)
                                                                               : "");
}

void SupplyDrop::ReduceCratesToCollect(int position, int amount) {
    SetCratesToCollect(position, SaturatingAdd(GetCratesToCollect(), -int64_t{amount}));
    GameData::GetInstance().SaveGameNow();
}
