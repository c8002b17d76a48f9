#include "game/screens/knight/loot/UIScreen_LootScreen.h"

#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/shell/FrontEnd.h"

namespace loot_screen {
constexpr SimpleCampaignType kCollection = SimpleCampaignType::OstrevanKnight_S;
}

void UIScreen_LootScreen::Describe(Fields<UIScreen_LootScreen>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_thessynCounterPanel).Required();
    OPERATION(ShowCollectionDialog);
}

void UIScreen_LootScreen::Enter() {
    UIFrontEndScreen::Enter();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, false);

    ZRCollectableCampaign* campaign =
        GameData::GetInstance().GetSimpleCollectionsData().GetCollectableCampaign(loot_screen::kCollection);
    if (!campaign || !SupplyDrop::IsFTUECompleted() || campaign->IsComplete())
        return m_thessynCounterPanel->SetActive(false);
    campaign->Introduced = true;
    m_thessynCounterPanel->Setup(campaign->Reference, {}, true);
    m_thessynCounterPanel->SetActive(true);
}

void UIScreen_LootScreen::ShowCollectionDialog() {
    GameDataSimpleCollectionsManager::ShowCollectionCampaignDialog(static_cast<int>(loot_screen::kCollection));
}
