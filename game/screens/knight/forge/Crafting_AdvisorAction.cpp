/*
 * Turns the advisor's suggestions into rows and carries one out when its row is pressed.
 * ShowSuggestions fills a list and hands each row its action through Refresh, which keeps a copy
 * in m_action; the drawing helpers and the later press both read that copy. A suggestion is drawn
 * either as a place, with a general icon and no gear score, or as an item with its own icon. A
 * press acts at once if the forge screen exists; from elsewhere it mostly opens the forge in a
 * fitting mode, and only collecting is done on the spot.
 */
#include "game/screens/knight/forge/Crafting_AdvisorAction.h"

#include <fmt/format.h>

#include <array>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/screens/knight/forge/Crafting_MessageArea.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/knight/wargear/UIScreen_Wargear.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/ZRUIObjectListHelper.h"

namespace crafting_advisor_action {

// Of the actions that lead to a place, which come first.
constexpr std::array s_actionToIcon = {EWargearAdvisorActionIcon::CampaignMapMissions,
                                       EWargearAdvisorActionIcon::CampaignMapPatrols,
                                       EWargearAdvisorActionIcon::LockedChapter, EWargearAdvisorActionIcon::SupplyDrop};

// Empty text switches the whole label object off, so callers pass "" to leave a label out.
void ShowOrHide(TextLabel& label, std::string_view text) {
    label.Object().SetActive(!text.empty());
    label.SetText(text);
}

std::string RemainingTimeAndPrice(int pipeline) {
    return fmt::format("{}\n{}", GameText::GetDaysHoursMinsSecs(forge::Pipelines().GetPipelineTimeRemaining(pipeline)),
                       forge::Pipelines().GetHurryCostText(pipeline));
}

}  // namespace crafting_advisor_action

void Crafting_AdvisorAction::Describe(Fields<Crafting_AdvisorAction>& f) {
    f.Base<Component>();
    FIELD(m_actionTextTop).Required();
    FIELD(m_actionTextBottom).Required();
    FIELD(m_gearScoreText);
    FIELD(m_itemIconBG);
    FIELD(m_itemIcon).Required();
    FIELD(m_otherIcon).Required();
    OPERATION(Pressed);
}

void Crafting_AdvisorAction::ShowSuggestions(const WargearAdvisor& advisor, const SceneObject& rowTemplate,
                                             SceneObject& list) {
    // The list is brought to the right length first, because the loop below finds the row for
    // action i as child i.
    ZRUIObjectListHelper::RepopulateObjectList(advisor.GetNumActions(), rowTemplate, list);
    for (int i = 0; i < advisor.GetNumActions(); ++i)
        if (auto* row = list.Child(i).Get<Crafting_AdvisorAction>()) row->Refresh(advisor.GetAction(i));
}

void Crafting_AdvisorAction::HighlightButton(bool highlight) {
    if (UINavButton* button = Object().Get<UINavButton>()) button->SetHighlighted(highlight);
}

void Crafting_AdvisorAction::Refresh(const WargearAdvisorAction& action) {
    // Stored before anything is drawn, since ShowPlace takes the icon and ShowItem the colour from
    // m_action and not from the parameter.
    m_action = action;
    using Type = WargearAdvisorActionType;
    const InventoryItem* item = action.m_item.get();
    // A suggestion to craft something new has no item yet, so its kind comes from the target
    // instead.
    const ItemSubType subType = item ? item->GetSubType() : action.m_targetSubType;
    const std::string name = item ? item->GetNameText() : "";
    // Without an item both the name and this score are empty, which hides their labels.
    const std::string gearScore = item ? GameText::GetGearScoreString(item->CalcGearScore()) : "";
    const std::string target = GameText::GetGearScoreString(action.m_targetGearScore);
    switch (action.m_actionType) {
    case Type::GoToChapter: return ShowPlace("STR_ADVISOR_GO_TO_CHAPTER", "STR_ADVISOR_PLAY_TO_ACQUIRE");
    case Type::GoToPatrols: return ShowPlace("STR_ADVISOR_GO_TO_PATROLS", "STR_ADVISOR_PLAY_TO_ACQUIRE");
    case Type::ViewNextLockedChapter:
        return ShowPlace("STR_ADVISOR_VIEW_NEXT_LOCKED_CHAPTER", "STR_ADVISOR_UNLOCK_TO_INCREASE_FORGE");
    case Type::GoToSupplyDrop: return ShowPlace("STR_SUPPLY_DROP", "STR_ADVISOR_GET_MORE_WARGEAR");
    case Type::HurryPipeline:
        // The shared index field holds a pipeline for this type; for the types that lead to a
        // mission it holds the mission index.
        return ShowItem("STR_ADVISOR_HURRY_PIPELINE",
                        crafting_advisor_action::RemainingTimeAndPrice(action.m_pipelineOrMissionIndex), gearScore,
                        subType);
    case Type::UpgradeItem:
        // The score label shows the step, so an item at 120 with a target of 150 gives a text made
        // from both numbers.
        return ShowItem("STR_UPGRADE_A_X", name, GameText::Format("STR_X_TO_Y", gearScore, target), subType);
    case Type::CraftNewItem: {
        const WargearItemDef* def = WargearDatabase::GetItemDef(action.m_targetSubType);
        // The target score is shown here, as there is no item whose score could be calculated. An
        // unknown kind leaves the bottom label hidden.
        return ShowItem("STR_CRAFT_A_NEW_X", def ? GameText::Get(def->GetStringID()) : "", target, subType);
    }
    case Type::CollectItem: return ShowItem("STR_COLLECT_AND_EQUIP", name, gearScore, subType);
    case Type::EquipItem: return ShowItem("STR_EQUIP", name, gearScore, subType);
    case Type::ScrapWorstItems:
    case Type::Count: return;
    }
}

void Crafting_AdvisorAction::ShowPlace(std::string_view topID, std::string_view bottomID) {
    ShowTexts(GameText::Get(topID), GameText::Get(bottomID), "");
    m_itemIcon->Object().SetActive(false);
    // The background is optional, unlike the two icons, so it is tested before each use.
    if (m_itemIconBG) m_itemIconBG->Object().SetActive(false);
    m_otherIcon->Object().SetActive(true);
    // The action type itself is the index into the table, so the enum and the table must keep the
    // same order. The table has four entries, and at() throws for a later type; Refresh therefore
    // calls ShowPlace for the four place types alone.
    const EWargearAdvisorActionIcon icon =
        crafting_advisor_action::s_actionToIcon.at(static_cast<size_t>(m_action.m_actionType));
    m_otherIcon->SetSprite(UIIcons::GetInstance().GetWargearAdvisorActionIcon(icon));
}

void Crafting_AdvisorAction::ShowItem(std::string_view topID, std::string_view bottom, std::string_view gearScore,
                                      ItemSubType subType) {
    // Only the top text is an ID to look up. The bottom one arrives ready to show, because it may
    // be an item's name or a formatted time and price; ShowPlace differs in taking two IDs.
    ShowTexts(GameText::Get(topID), bottom, gearScore);
    m_otherIcon->Object().SetActive(false);
    // The quality colour belongs to an existing item, so a kind that is still to be crafted is
    // drawn in white.
    const Color color = m_action.m_item ? m_action.m_item->GetQualityColor() : Color::White();
    // Without a separate background the icon is passed in both places, since the call takes a
    // reference for each.
    ItemIcons::Show(m_itemIconBG ? *m_itemIconBG : *m_itemIcon, *m_itemIcon, subType, color);
}

void Crafting_AdvisorAction::ShowTexts(std::string_view top, std::string_view bottom, std::string_view gearScore) {
    crafting_advisor_action::ShowOrHide(*m_actionTextTop, top);
    crafting_advisor_action::ShowOrHide(*m_actionTextBottom, bottom);
    if (m_gearScoreText) crafting_advisor_action::ShowOrHide(*m_gearScoreText, gearScore);
}

void Crafting_AdvisorAction::Pressed() {
    if (UIScreen_Crafting::IsInstanced())
        PressedInForge();
    else
        PressedElsewhere();
}

void Crafting_AdvisorAction::PressedInForge() {
    using Type = WargearAdvisorActionType;
    // Pressed has checked that the screen exists, so the pointer can be dereferenced.
    UIScreen_Crafting& screen = *UIScreen_Crafting::GetInstance();
    const WargearAdvisorAction action = m_action;  // the row may show another, or be gone, once the forge is redrawn
    switch (action.m_actionType) {
    case Type::GoToChapter:
    case Type::GoToPatrols:
    case Type::ViewNextLockedChapter:
        return Crafting_MessageArea::GoToSuggestedMission(action.m_pipelineOrMissionIndex);
    case Type::GoToSupplyDrop: return UIActions::GoToScreen(ZRUIScreenManager::SUPPLY_DROPS_SCREEN_ID);
    case Type::HurryPipeline: return screen.SkipCrafting(action.m_pipelineOrMissionIndex);
    case Type::UpgradeItem:
        // Without an item the screen is given ItemSubType::None, along with the target score.
        return screen.GoToUpgrading(action.m_item ? action.m_item->GetSubType() : ItemSubType::None,
                                    action.m_targetGearScore);
    case Type::CraftNewItem: return screen.GoToPipeline(action.m_pipelineOrMissionIndex, action.m_targetSubType);
    // In the forge this hands the pipeline to the screen and collects nothing itself, unlike
    // CollectItem, which serves presses made elsewhere.
    case Type::CollectItem: return screen.GoToPipeline(action.m_pipelineOrMissionIndex, ItemSubType::None);
    case Type::EquipItem:
        // The item is equipped before the redraw, so that the screen and its suggestions are built
        // from the new equipment.
        GameData::GetInstance().GetInventory().EquipByChoice(action.m_item);
        return screen.RefreshAll();
    case Type::ScrapWorstItems:
    case Type::Count: return;
    }
}

void Crafting_AdvisorAction::PressedElsewhere() {
    using Type = WargearAdvisorActionType;
    const auto open = [](CraftingScreenMode mode) {
        // If the wargear screen does not exist, the press opens nothing.
        if (UIScreen_Wargear* wargear = UIScreen_Wargear::GetInstance()) wargear->GoToCrafting(mode);
    };
    WargearAdvisor& advisor = forge::Advisor();
    switch (m_action.m_actionType) {
    case Type::CollectItem: return CollectItem();
    case Type::HurryPipeline:
        // The choice is left with the advisor before the forge opens, as the open call carries
        // only a mode.
        advisor.SetPreSelectedPipelineIndex(m_action.m_pipelineOrMissionIndex);
        return open(CraftingScreenMode::Crafting);
    // Setting -1 replaces a pipeline index that an earlier press on a hurry suggestion may have
    // left behind; the next case does the same.
    case Type::UpgradeItem: advisor.SetPreSelectedPipelineIndex(-1); return open(CraftingScreenMode::Upgrading);
    case Type::CraftNewItem: advisor.SetPreSelectedPipelineIndex(-1); return open(CraftingScreenMode::Crafting);
    case Type::GoToChapter:
    case Type::GoToPatrols:
    case Type::ViewNextLockedChapter:
    case Type::GoToSupplyDrop:
    case Type::EquipItem:
    case Type::ScrapWorstItems:
    // These types are not carried out from here: the press only opens the forge in its normal
    // mode.
    case Type::Count: return open(CraftingScreenMode::Normal);
    }
}

void Crafting_AdvisorAction::CollectItem() {
    // Collecting can yield no item, and then the salvage screen stays closed.
    if (const ItemPtr item = forge::Collect(m_action.m_pipelineOrMissionIndex))
        UIScreen_OpenSalvage::EnterSalvageScreen({}, item, {});
}

void Crafting_AdvisorAction::TryEnterMissionIntegrityOK() {
    // Equipping comes first so that the mission is entered with the gear this picks. The row's own
    // action plays no part.
    WargearAdvisor::AutoEquip();
    UIActions_Missions::EnterMission();
}
