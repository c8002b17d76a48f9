/*
 * Shows the player and their friends as a ranked list and reports failed requests for a friend's
 * profile. FriendsListPanel::Refresh takes the friends from the back end, sorts them and passes
 * each to a row through FriendsListEntry::Init. Rows are copies of a template, kept and reused
 * between refreshes, so Init has to set everything that could differ from the row's previous
 * friend. A tap travels back from the row to the panel with the stored player ID.
 */
#include "game/liveops/multiplayer/FriendsListPanel.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/online/facade/BackEnd.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/screens/UINavButton.h"

void FriendsListEntry::Describe(Fields<FriendsListEntry>& f) {
    f.Base<Component>();
    FIELD(m_playerName).Required();
    FIELD(m_knightName).Required();
    FIELD(m_level).Required();
    FIELD(m_gearRating).Required();
    FIELD(m_image).Required();
    FIELD(m_background).Required();
    FIELD(m_bgCol0);
    FIELD(m_bgCol1);
    FIELD(m_bgColHighlight);
    FIELD(m_invertedTextCol);
    FIELD(m_standardKnightNameCol);
    FIELD(m_standardSocialNameCol);
    FIELD(m_button).Required();
    FIELD(m_friendsList);
    OPERATION(OnRowTapped);
}

void FriendsListEntry::Init(const BackEndFriend& who, int rank) {
    m_playerID = who.strUID;
    m_button->SetInteractable(true);
    m_knightName->SetPlainText(who.strDisplayName);
    m_playerName->SetPlainText(who.GetSocialName());
    // Keeps the shown level between 1 and the cap, so a level of 0 appears as 1.
    m_level->SetText(std::to_string(std::clamp(who.iLevel, 1, GameDataLevelling::GetPlayerLevelCap())));
    const std::shared_ptr<Texture> picture = who.GetAvatar();
    // Without a picture the image is hidden, or a reused row would show the previous friend's
    // avatar.
    m_image->Object().SetActive(picture != nullptr);
    if (picture) m_image->SetTexture(picture);
    m_gearRating->Object().SetActive(who.iGearRating > 0);
    m_gearRating->SetText(GameText::GetGearScoreString(who.iGearRating));

    const bool own = who.bIsLocalPlayer;
    // The player's own row is highlighted whatever its rank. Others alternate: rank 0 gets
    // m_bgCol1, rank 1 gets m_bgCol0.
    m_background->SetColor(own ? m_bgColHighlight : rank % 2 != 0 ? m_bgCol0 : m_bgCol1);
    m_knightName->SetColor(own ? m_invertedTextCol : m_standardKnightNameCol);
    m_playerName->SetColor(own ? m_invertedTextCol : m_standardSocialNameCol);
}

void FriendsListEntry::OnRowTapped() {
    // m_friendsList is not a required field, so a row without a list ignores the tap.
    if (m_friendsList) m_friendsList->OnEntryTapped(m_playerID);
}

void FriendsListPanel::Describe(Fields<FriendsListPanel>& f) {
    f.Base<Component>();
    FIELD(m_listEntryTemplate).Required();
    FIELD(m_listEntryParent).Required();
    FIELD(m_profileErrorDialogDef);
    FIELD(m_youHaveNoFriends);
    FIELD(m_tapFriendToolTip);
}

void FriendsListPanel::Refresh() {
    constexpr size_t kFewestWithAFriend = 2;  // one of them is the player
    BackEnd* backEnd = BackEnd::GetInstance();
    // The player's own entry is updated before the list is read, so the row shows current values.
    if (backEnd) backEnd->GetFriends().RefreshOwnEntry();
    std::vector<BackEndFriend> friends = backEnd ? backEnd->GetFriends().GetFriends() : std::vector<BackEndFriend>();
    const bool hasFriends = friends.size() >= kFewestWithAFriend;
    m_listEntryTemplate->Object().SetActive(false);
    if (m_youHaveNoFriends) m_youHaveNoFriends->SetActive(!hasFriends);
    // The others stay switched on, or the row under the pointer would flicker at each refresh.
    for (size_t i = hasFriends ? friends.size() : 0; i < m_listEntries.size(); ++i)
        m_listEntries[i]->Object().SetActive(false);
    if (!hasFriends) return;

    // Highest level first, then highest gear rating: (12, 900), (30, 100), (30, 250) becomes (30,
    // 250), (30, 100), (12, 900). Full ties keep the back end's order.
    std::ranges::stable_sort(friends, std::ranges::greater(),
                             [](const BackEndFriend& who) { return std::pair(who.iLevel, who.iGearRating); });
    for (size_t i = 0; i < friends.size(); ++i) {
        // Copies the template only when the rows run out: 5 friends and 3 rows make 2 new ones.
        if (i == m_listEntries.size())
            m_listEntries.push_back(&CopyOf(*m_listEntryTemplate, {.parent = m_listEntryParent}));
        m_listEntries[i]->Init(friends[i], static_cast<int>(i));
        m_listEntries[i]->Object().SetActive(true);
    }
    if (m_tapFriendToolTip && GameData::GetInstance().ShouldShowOneTimeToolTip("ViewKnight.TapAFriend"))
        m_tapFriendToolTip->Show(true);
}

void FriendsListPanel::ProcessKnightProfileRequests() {
    // Only a failure is reported here; other outcomes need no dialog.
    if (m_profileRequest.Process() == KnightProfileRequest::Outcome::Failed)
        ZRUIDialogManager::QueueDialog(m_profileErrorDialogDef, ZRUIDialogManager::BackgroundMode::Blur, 0);
}
