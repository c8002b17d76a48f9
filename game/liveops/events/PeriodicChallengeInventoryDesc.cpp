/*
 * Fills the panel that presents the knight of the active periodic challenge: its livery picture,
 * an intro text with the event's level, and one line per weapon. The panel's Init pulls everything
 * from the global game data and passes sprite, name, score and colour to the list items, which
 * only format them. The loadout item works apart from these and draws a single weapon straight
 * from an InventoryItem. Fields marked Required are used without a null check.
 */
#include "game/liveops/events/PeriodicChallengeInventoryDesc.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/shell/widgets/UIIcons.h"

void PeriodicChallengeLoadoutItem::Describe(Fields<PeriodicChallengeLoadoutItem>& f) {
    f.Base<Component>();
    FIELD(m_text).Required();
    FIELD(m_mainIcon).Required();
    FIELD(m_glowIcon).Required();
}

// Both sprites come from the same sub type; the flag alone picks the plain or the glow variant.
// Only the main icon is tinted with the quality colour.
void PeriodicChallengeLoadoutItem::Show(const InventoryItem* item) {
    Object().SetActive(item != nullptr);
    if (!item) return;
    const UIIcons& icons = UIIcons::GetInstance();
    m_mainIcon->SetColor(item->GetQualityColor());
    m_mainIcon->SetSprite(icons.GetWargearIconSmall(item->GetSubType(), false));
    m_glowIcon->SetSprite(icons.GetWargearIconSmall(item->GetSubType(), true));
    m_text->SetText(GameText::GetGearScoreString(item->CalcGearScore()));
}

void PeriodicChallengeInventoryDescListItem::Describe(Fields<PeriodicChallengeInventoryDescListItem>& f) {
    f.Base<Component>();
    FIELD(m_icon).Required();
    FIELD(m_descriptionText).Required();
}

void PeriodicChallengeInventoryDescListItem::Init(std::shared_ptr<Sprite> picture, std::string_view name, int gearScore,
                                                  Color quality) {
    m_icon->SetSprite(std::move(picture));
    m_icon->SetColor(quality);
    // The tag turns the score white, while the name before it keeps the quality colour that is set
    // on the whole label.
    m_descriptionText->SetText(Culture::Format("{0} <#ffffff>{1}", name, GameText::GetGearScoreString(gearScore)));
    m_descriptionText->SetColor(quality);
}

void PeriodicChallengeInventoryDesc::Describe(Fields<PeriodicChallengeInventoryDesc>& f) {
    f.Base<Component>();
    FIELD(m_liveryPicture).Required();
    FIELD(m_introText).Required();
    FIELD(m_itemSubTypeSprites);
    FIELD(m_gun).Required();
    FIELD(m_cannon).Required();
    FIELD(m_carapace).Required();
    FIELD(m_melee).Required();
}

void PeriodicChallengeInventoryDesc::Init() {
    const GameDataPeriodicChallengeBase* event = GameData::GetInstance().GetActivePeriodicChallenge();
    if (!event) return;
    m_introText->SetText(GameText::Format("STR_DAILY_KNIGHT_INTRO_DESC", event->Level()));
    const WargearDatabase* wargear = WargearDatabase::GetInstance();
    m_liveryPicture->SetTexture(
        WargearDatabase::LoadLiveryThumbnail(wargear ? wargear->GetLivery(event->GetLiveryID()) : nullptr));

    const ItemList weapons =
        Inventory::PeakAtDailyChallengeWeapons(event->ItemQuality(), event->Level(), event->Seed());
    // The order must match that of the weapon list: entry 0 goes to the gun line and entry 3 to
    // the melee line. A short list or a null entry hides its line.
    PeriodicChallengeInventoryDescListItem* const lines[] = {m_gun, m_cannon, m_carapace, m_melee};
    for (size_t i = 0; i < std::size(lines); ++i) {
        const InventoryItem* weapon = i < weapons.size() ? weapons[i].get() : nullptr;
        lines[i]->Object().SetActive(weapon != nullptr);
        if (!weapon) continue;
        // Used as an index into the sprite list. A sub type past its end gets a null picture, yet
        // its name and score still appear.
        const auto subType = static_cast<size_t>(weapon->GetSubType());
        lines[i]->Init(subType < m_itemSubTypeSprites.size() ? m_itemSubTypeSprites[subType] : nullptr,
                       weapon->GetNameText_NoColour(), weapon->CalcGearScore(), weapon->GetQualityColor());
    }
}
