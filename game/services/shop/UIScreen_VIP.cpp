/*
 * Shows the player's VIP level with the benefits of the levels, either as congratulations or as an
 * invitation with changing tips. Enter takes the level and the new-level flag from the player data
 * once and chooses between the two forms. OnFrame moves the tips on in the second form's message,
 * and Exit clears the player's flag.
 */
#include "game/services/shop/UIScreen_VIP.h"

#include <fmt/format.h>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/liveops/quests/VIPBenefitsList.h"
#include "game/services/shop/UIDialog_VIPBenefit.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace vip_screen {

// The page is unloaded when it closes, and the tips go on at the next visit.
struct LastTip {
    // Runs from 1 to NUMBER_TIPS, matching the cases in GetCyclingTipString.
    int number = 1;
};

GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }

int LevelCount() { return static_cast<int>(CoreValues::Get().VIPBens.size()); }

}  // namespace vip_screen

void UIScreen_VIP::Describe(Fields<UIScreen_VIP>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_title).Required();
    FIELD(m_message).Required();
    FIELD(m_collected).Required();
    FIELD(m_yesButton);
    FIELD(m_noButton);
    FIELD(m_okButton);
    FIELD(m_benefitsLists);
    FIELD(m_vipIconBG);
    OPERATION(UI_PlayerHitsBackOrOK);
    OPERATION(ShowBenefitDetailsDialog);
}

// Levels count from 0, so with six entries in the table the top level is 5.
bool UIScreen_VIP::IsAtTopLevel() const { return m_currentVIPLevel >= vip_screen::LevelCount() - 1; }

void UIScreen_VIP::Enter() {
    using namespace vip_screen;
    UIActions::StoreScreenPriorToVIP();
    // Comes first, so that the level and the flag read below are up to date.
    Player().RefreshVIPLevel();
    m_currentVIPLevel = Player().GetVIPLevel();
    // Kept for the whole visit, because OnFrame, the back button and Exit all depend on it, and
    // Exit clears the player's own flag before it tests this one.
    m_displayNewVIP = Player().GetNewVIP();
    if (m_displayNewVIP || IsAtTopLevel())
        Congratulate();
    else
        Explain();
    // The first list, at index 0, shows level 1, as level 0 has no list.
    for (size_t i = 0; i < m_benefitsLists.size(); ++i)
        if (m_benefitsLists[i]) m_benefitsLists[i]->Refresh(static_cast<int>(i) + 1);
    m_collected->SetText(GameText::Format("STR_X_COLLECTED", Player().GetVIPTokens()));
    UIFrontEndScreen::Enter();
    m_timer = TipTimer;
}

void UIScreen_VIP::Congratulate() {
    // Level 2 gives the text id STR_YOU_ARE_A_VIP_2, but the top level has an id of its own,
    // whatever its number.
    const std::string level = IsAtTopLevel() ? "LAST" : fmt::to_string(m_currentVIPLevel);
    m_title->SetText(GameText::Get("STR_YOU_ARE_A_VIP_" + level));
    m_message->SetText(GameText::Get("STR_VIP_THANKS"));
    SceneUtil::SetActive(m_okButton, true);
    SceneUtil::SetActive(m_yesButton, false);
    SceneUtil::SetActive(m_noButton, false);
}

void UIScreen_VIP::Explain() {
    m_title->SetText(GameText::Get(fmt::format("STR_BECOME_A_VIP_{}", m_currentVIPLevel + 1)));
    m_message->SetText(GetCyclingTipString(m_currentVIPLevel));
    SceneUtil::SetActive(m_okButton, false);
    SceneUtil::SetActive(m_yesButton, true);
    SceneUtil::SetActive(m_noButton, true);
}

void UIScreen_VIP::OnFrame(float dt) {
    UIFrontEndScreen::OnFrame(dt);
    // Counts real time and not dt, as TipTimer is in real seconds.
    m_timer -= RealTime::deltaTime();
    if (m_timer <= 0) {
        // Adding keeps the overrun: a timer at -0.02 starts again at 9.98, so the tips do not
        // drift.
        m_timer += TipTimer;
        int& tip = PerRun<vip_screen::LastTip>().number;
        // Steps 1, 2, 3 and back to 1.
        tip = tip % NUMBER_TIPS + 1;
    }
    if (!m_displayNewVIP && !IsAtTopLevel()) m_message->SetText(GetCyclingTipString(m_currentVIPLevel));
}

std::string UIScreen_VIP::GetCyclingTipString(int level) {
    switch (PerRun<vip_screen::LastTip>().number) {
    case 1:
        // Needs a level above the current one, which holds because the tips are shown only below
        // the top level. If that level unlocks at 500 and the player has 320 tokens, the text says
        // 180.
        return GameText::Format("STR_X_TO_UNLOCK_LOYALTY", CoreValues::Get().GetVIPBenefits(level + 1).UnlockAt -
                                                               vip_screen::Player().GetVIPTokens());
    case 2: return GameText::Get(level > 0 ? "STR_UNLOCK_SOONER" : "STR_UNLOCK_ANYIAP");
    case 3: return GameText::Get("STR_UNLOCK_BENEFITS");
    default: return "";
    }
}

void UIScreen_VIP::UI_PlayerHitsBackOrOK() {
    // In a mission there are none.
    DailyRewards* dailyRewards = DailyRewards::GetInstance();
    if (m_displayNewVIP && dailyRewards) dailyRewards->RequestReshowDialogImmediately();
    UIActions::GoToPreviousScreen();
}

void UIScreen_VIP::Exit() {
    // Cleared before the save is requested, so that the saved game does not announce the same
    // level again.
    vip_screen::Player().ClearNewVIP();
    if (m_displayNewVIP) GameData::GetInstance().RequestSaveGame();
    UIFrontEndScreen::Exit();
}

void UIScreen_VIP::ShowBenefitDetailsDialog(int benefitIndex) {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_VIPBenefit>("UIDialog_VIPBenefit");
    if (!dialog) return;
    dialog->SetUp(benefitIndex);
    UIActions::RequestDialog(dialog);
}
