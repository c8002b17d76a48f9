#include "game/screens/knight/wargear/WargearHotlinks.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UIIcons.h"

namespace wargear_hotlinks {

void ShowIcons(Image* background, Image* icon, ItemSubType subType, Color color) {
    const UIIcons& icons = UIIcons::GetInstance();
    if (background) background->SetSprite(icons.GetWargearIconSmall(subType, true));
    if (!icon) return;
    icon->SetSprite(icons.GetWargearIconSmall(subType, false));
    icon->SetColor(color);
}

}  // namespace wargear_hotlinks

void WargearItemWarning::Describe(Fields<WargearItemWarning>& f) {
    f.Base<Component>();
    FIELD(m_iconBG);
    FIELD(m_icon);
    FIELD(m_gearScoreText);
}

bool WargearItemWarning::Refresh(const ItemPtr& item) {
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    if (!item || !frontEnd || FrontEnd::GetInstance()->GetWargearAdvisor().DoesItemPassSlotRequirement(*item))
        return false;
    const ItemSlotCondition* condition = WargearAdvisor::GetLowestSlotCondition(item->GetSlot());
    if (!condition) return false;
    wargear_hotlinks::ShowIcons(m_iconBG, m_icon, condition->m_subType, Color::White());
    SceneUtil::SetText(m_gearScoreText, GameText::GetGearScoreString(condition->m_gearScore));
    return true;
}

void WargearHotlinks::Describe(Fields<WargearHotlinks>& f) {
    f.Base<WargearHotlinksBase>();
    FIELD(m_doOneOfTheseText);
    FIELD(m_forgeLink);
    FIELD(m_upgradeLink);
    FIELD(m_advisorLink);
    FIELD(m_forgeText);
    FIELD(m_forgeGearScore);
    FIELD(m_forgeIconBG);
    FIELD(m_forgeIcon);
    FIELD(m_upgradeText);
    FIELD(m_upgradeGearScore);
    FIELD(m_upgradeIconBG);
    FIELD(m_upgradeIcon);
}

void WargearHotlinks::Refresh(ItemSlot selectedSlot) {
    using namespace wargear_hotlinks;
    if (!FrontEnd::GetInstance()) return;
    if (m_doOneOfTheseText) m_doOneOfTheseText->Object().SetActive(true);
    SceneUtil::SetActive(m_advisorLink, true);

    const ItemSlotCondition* condition = WargearAdvisor::GetLowestSlotCondition(selectedSlot);
    const bool canForge = condition && WargearAdvisor::IsItPossibleToCraftItems();
    SceneUtil::SetActive(m_forgeLink, canForge);
    if (canForge) {
        const std::string kind = GameText::Get(WargearDatabase::GetItemDef(condition->m_subType)->GetStringID());
        SceneUtil::SetText(m_forgeText, GameText::Format("STR_CRAFT_A_NEW_X", kind));
        SceneUtil::SetText(m_forgeGearScore, GameText::GetGearScoreString(condition->m_gearScore) + "+");
        ShowIcons(m_forgeIconBG, m_forgeIcon, condition->m_subType, Color::White());
    }

    WargearAdvisor& advisor = FrontEnd::GetInstance()->GetWargearAdvisor();
    advisor.DetermineBestUpgradeOption(selectedSlot);
    const ItemPtr item = advisor.GetBestUpgradeOption();
    SceneUtil::SetActive(m_upgradeLink, item != nullptr);
    if (!item) return;
    SceneUtil::SetText(m_upgradeText, GameText::Format("STR_UPGRADE_A_X", item->GetNameText()));
    SceneUtil::SetText(m_upgradeGearScore, GameText::GetGearScoreString(advisor.GetBestUpgradeOptionGearScore()));
    ShowIcons(m_upgradeIconBG, m_upgradeIcon, item->GetSubType(), item->GetQualityColor());
}

void WargearIconList::Describe(Fields<WargearIconList>& f) {
    f.Base<Component>();
    FIELD(m_slotIcons);
    FIELD(m_slotIconCutouts);
    FIELD(m_smallIcons);
    FIELD(m_smallIconCutouts);
}

WargearIconList::Icon WargearIconList::At(const std::vector<Icon>& icons, ItemSubType subType) {
    const auto index = static_cast<size_t>(subType);
    return index < icons.size() ? icons[index] : nullptr;
}
