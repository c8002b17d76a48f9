/*
 * Fills three parts of a knight's profile: the head, the loadout slots and the list of statistics.
 * The head sends both a given profile and the player's own data through the same three helpers, so
 * both are laid out alike. A slot button keeps the item it was last refreshed with, and a press
 * uses that item to decide which slot to report to the profile screen. The statistics are rebuilt
 * whole on each call: old rows are destroyed, hidden templates are copied for headings and lines,
 * and a running offset stacks the copies and finally gives the height of the content.
 */
#include "game/screens/knight/customisation/KnightProfilePanels.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/multiplayer/UIScreen_KnightProfile.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/screens/UINavButton.h"

// The head

void KnightProfileBasicInfo::Describe(Fields<KnightProfileBasicInfo>& f) {
    f.Base<Component>();
    FIELD(m_knightName);
    FIELD(m_accountName);
    FIELD(m_socialName);
    // The labels marked Required are written without a null test; the other references are tested
    // before use, so a layout may leave them out.
    FIELD(m_levelText).Required();
    FIELD(m_gearScoreText).Required();
    FIELD(m_profilePic);
}

// The knight's state is dereferenced at once, so the profile must have one. The friend entry may
// be null, and then there is no picture.
void KnightProfileBasicInfo::Show(const KnightProfile& profile) {
    const KnightState& knight = *profile.GetKnightState();
    ShowNames(knight.m_knightName, profile.GetAccountName(), profile.GetSocialName());
    ShowStanding(knight.m_level, knight);
    ShowPicture(profile.GetFriend() ? profile.GetFriend()->texAvatar : nullptr);
}

// The knight's name fills the account label too. The level comes from the player's data, while the
// gear score is worked out from the main knight's state.
void KnightProfileBasicInfo::ShowPlayer(std::string_view knightName, std::string_view socialName) {
    const GameData& data = GameData::GetInstance();
    ShowNames(knightName, knightName, socialName);
    ShowStanding(data.GetPlayerData().GetCurrentLevel(), *data.GetMainKnightState());
    const BackEnd* backEnd = BackEnd::GetInstance();
    // Either the back end or the player's entry in it may be null; both cases end in a head
    // without a picture.
    const BackEndFriend* self = backEnd ? backEnd->GetPlayerFriendsEntry() : nullptr;
    ShowPicture(self ? self->texAvatar : nullptr);
}

void KnightProfileBasicInfo::ShowNames(std::string_view knight, std::string_view account, std::string_view social) {
    if (m_knightName) m_knightName->SetPlainText(knight);
    if (m_accountName) m_accountName->SetPlainText(account);
    if (m_socialName) m_socialName->SetPlainText(social);
}

void KnightProfileBasicInfo::ShowStanding(int level, const KnightState& knight) {
    m_levelText->SetText(std::to_string(level));
    m_gearScoreText->SetText(GameText::GetGearScoreString(knight.CalcTotalGearScore()));
}

void KnightProfileBasicInfo::ShowPicture(std::shared_ptr<Texture> picture) {
    if (!m_profilePic) return;
    // Only x changes, and it is set outright rather than added to, so repeated calls do not push
    // the details further: 62 with a picture, 0 without.
    Vec3 place = Object().LocalPosition();
    place.x = picture ? k_detailsOffsetForProfilePic : 0;
    Object().SetLocalPosition(place);
    m_profilePic->Object().SetActive(picture != nullptr);
    // This moves the pointer away, so it has to remain the last use of picture.
    if (picture) m_profilePic->SetTexture(std::move(picture));
}

// The loadout

void KnightProfileItemSlotButton::Describe(Fields<KnightProfileItemSlotButton>& f) {
    f.Base<Component>();
    FIELD(m_slot);
    FIELD(m_icon).Required();
    FIELD(m_frame).Required();
    FIELD(PVPFlames);
    FIELD(m_gearScore).Required();
    FIELD(m_button).Required();
    OPERATION(OnPressed);
}

// The item is stored before anything is drawn because OnPressed later asks whether there is one.
// The score label is hidden for an empty slot, which is why ShowEmpty never writes to it.
void KnightProfileItemSlotButton::Refresh(ItemPtr equippedItem, ItemSlot selectedSlot) {
    m_equippedItem = std::move(equippedItem);
    m_gearScore->Object().SetActive(m_equippedItem != nullptr);
    if (m_equippedItem)
        ShowItem(*m_equippedItem);
    else
        ShowEmpty();
    m_button->SetHighlighted(false);
    m_button->SetSelected(selectedSlot == m_slot);
}

void KnightProfileItemSlotButton::ShowItem(const InventoryItem& item) {
    const UIIcons& icons = UIIcons::GetInstance();
    m_gearScore->SetText(GameText::GetGearScoreString(item.CalcGearScore()));
    m_gearScore->SetColor(Color::White());
    m_icon->SetColor(item.GetQualityColor());
    m_icon->SetSprite(icons.GetWargearIcon(item.GetSubType(), false));
    m_frame->SetColor(Color::White());
    m_frame->SetSprite(icons.GetWargearIcon(item.GetSubType(), true));
    if (!PVPFlames) return;
    // The flames are switched both ways, since the same button may have shown an item with PVP
    // stats before.
    PVPFlames->Object().SetActive(item.HasPVPStats());
    if (item.HasPVPStats()) PVPFlames->SetMaterial(icons.GetItemQualityPVPFlameMaterial(item.GetQuality()));
}

void KnightProfileItemSlotButton::ShowEmpty() {
    const UIIcons& icons = UIIcons::GetInstance();
    m_icon->SetColor({0.5f, 0.5f, 0.5f, 1});
    m_icon->SetSprite(icons.GetItemSlotLockedIcon(EWargearLocked::Normal));
    m_frame->SetSprite(icons.GetItemSlotLockedIcon(EWargearLocked::Cutout));
    if (PVPFlames) PVPFlames->Object().SetActive(false);
}

void KnightProfileItemSlotButton::OnPressed() {
    // An empty slot reports ItemSlot::None in place of its own slot, so the page can tell that
    // there is no item behind the tap.
    if (UIScreen_KnightProfile* page = UIScreen_KnightProfile::GetInstance())
        page->OnSlotTapped(m_equippedItem ? m_slot : ItemSlot::None);
}

// The statistics

void KnightProfileStatsRow::Describe(Fields<KnightProfileStatsRow>& f) {
    f.Base<Component>();
    FIELD(m_text1);
    FIELD(m_text2);
    FIELD(m_background);
}

// With the default second argument an existing second label is set to empty text, so none of the
// template's text remains in it.
void KnightProfileStatsRow::Init(std::string_view text1, std::string_view text2) {
    if (m_text1) m_text1->SetText(text1);
    if (m_text2) m_text2->SetText(text2);
}

void KnightProfileStatsPanel::Describe(Fields<KnightProfileStatsPanel>& f) {
    f.Base<Component>();
    FIELD(m_statsContent);
    FIELD(m_statsHeaderTemplate).Required();
    FIELD(m_statsRowTemplate).Required();
    FIELD(m_statsInfoTooltip);
}

// Each argument falls back to the player's own figures separately, so a caller may pass one and
// leave the other null.
void KnightProfileStatsPanel::PopulateStatsPanel(const PlayerStats* playerStats, const KnightProfileStats* stats) {
    Clear();
    GameData& data = GameData::GetInstance();
    if (!playerStats) {
        // The player's stats are recalculated before the pointer to them is taken, so the rows
        // show current values.
        data.GetPlayerData().RecalcStats();
        playerStats = &data.GetPlayerData().GetStats();
    }
    // Declared outside the if because stats may point to it until the last row has been added.
    KnightProfileStats own;
    if (!stats) {
        own.PopulateForLocalPlayer();
        stats = &own;
    }

    // Groups the digits and shows no decimals, so 12345 reads 12,345 in a culture that groups with
    // commas.
    const auto grouped = [](int count) { return Culture::ToString(count, "n0"); };
    AddHeader("STR_WARGEAR");
    AddRow("STR_KNIGHT_PROFILE_STAT_STRENGTH_CAPS", std::to_string(playerStats->m_iItemStrength));
    AddRow("STR_KNIGHT_PROFILE_STAT_TOUGHNESS_CAPS", std::to_string(playerStats->m_iItemToughness));
    // Chance and damage are stored as fractions: 0.125 becomes 12.5% here, and a critical damage
    // of 0.5 becomes +50.0% in the next row.
    AddRow("STR_KNIGHT_PROFILE_STAT_CRITCHANCE_CAPS", Culture::Format("{0:0.0}%", playerStats->m_fCritChance * 100));
    AddRow("STR_KNIGHT_PROFILE_STAT_CRITDAMAGE_CAPS", Culture::Format("+{0:0.0}%", playerStats->m_fCritDamage * 100));
    AddHeader("STR_CAMPAIGN");
    AddRow("STR_KNIGHT_PROFILE_STAT_MISSIONS_COMPLETED",
           Culture::Format("{0} / {1}", stats->m_NumMissionsCompleted, stats->m_TotalMissions));
    AddRow("STR_KNIGHT_PROFILE_STAT_CAMPAIGN_MEDALS", grouped(stats->m_NumCampaignMedals));
    AddRow("STR_KNIGHT_PROFILE_STAT_PATROL_MEDALS", grouped(stats->m_NumPatrolMedals));
    AddRow("STR_KNIGHT_PROFILE_STAT_TOTAL_SCORE", grouped(stats->m_TotalScore));
    AddHeader("STR_KNIGHT_PROFILE_STAT_YOUR_STATS_NO_COLON");
    AddRow("STR_KNIGHT_PROFILE_STAT_ULVEKS_SLAIN", grouped(stats->m_NumUlveksKilled));
    AddRow("STR_KNIGHT_PROFILE_STAT_CHAOS_SLAIN", grouped(stats->m_NumZovovKilled));
    AddRow("STR_KNIGHT_PROFILE_STAT_DAILY_EVENTS", grouped(stats->m_NumDailyEventsEntered));

    // Moves the content back to its top. The offset has run below zero by the summed heights of
    // the rows, so its negative is the height needed: three rows of 40 units end at -120 and give
    // 120.
    UIRect& content = UIRect::Of(*m_statsContent);
    content.SetAnchoredPosition({content.AnchoredPosition().x, 0});
    content.SetSize(Axis::Vertical, -m_currentStatY);
    // The tooltip is tested first, so a panel without one does not ask about the one-time showing
    // at all.
    if (m_statsInfoTooltip && data.ShouldShowOneTimeToolTip("KnightProfile.StatsInfo")) m_statsInfoTooltip->Show(false);
}

// Rows may already be gone with their parent, hence the test before destroying each. The offset
// has to return to 0 together with the list, or the next rows would start below the old ones.
void KnightProfileStatsPanel::Clear() {
    for (const auto& row : m_statsRows)
        if (row) row->Object().Destroy();
    m_statsRows.clear();
    m_currentStatY = 0;
    SceneUtil::SetActive(&m_statsHeaderTemplate->Object(), false);
    SceneUtil::SetActive(&m_statsRowTemplate->Object(), false);
}

void KnightProfileStatsPanel::AddHeader(std::string_view textID) {
    AddCopyOf(*m_statsHeaderTemplate).Init(GameText::Get(textID));
}

void KnightProfileStatsPanel::AddRow(std::string_view textID, std::string_view value) {
    AddCopyOf(*m_statsRowTemplate).Init(GameText::Get(textID), value);
}

// Places the copy at the current offset, then lowers the offset by the copy's height. A heading of
// 50 units followed by rows of 40 puts them at 0, -50 and -90. The templates are inactive, so the
// copy has to be switched on.
KnightProfileStatsRow& KnightProfileStatsPanel::AddCopyOf(const KnightProfileStatsRow& original) {
    KnightProfileStatsRow& row = CopyOf(original, {.parent = m_statsContent});
    m_statsRows.push_back(&row);
    row.Object().SetActive(true);
    UIRect& rect = UIRect::Of(row.Object());
    rect.SetAnchoredPosition({0, m_currentStatY});
    m_currentStatY -= rect.Height();
    return row;
}
