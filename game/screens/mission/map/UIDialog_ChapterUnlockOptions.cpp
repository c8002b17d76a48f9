/*
 * Fills in the dialog of a closed chapter and acts on its buttons. Setup stores the chapter, the
 * price and the purchase handler, and Open turns them into texts. ShowRequirements compares what
 * the player owns with what the chapter asks for, and picks the requirement text together with
 * TakeMeThereAction, which OnPressedMissionFinder runs later. The skip button instead hands the
 * price and the stored handler to UIActions::SpendCurrency.
 */
#include "game/screens/mission/map/UIDialog_ChapterUnlockOptions.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/screens/mission/map/UICampaignChapterPanel.h"
#include "game/ui/actions/UIActions.h"

namespace chapter_unlock_options {

constexpr std::string_view c_titleSIDFormat = "STR_CHAPTER_{0}";
constexpr std::string_view c_takeMeToPatrolsSID = "STR_ADVISOR_GO_TO_PATROLS";
constexpr std::string_view c_takeMeToCampaignSID = "STR_ADVISOR_GO_TO_CHAPTER";
constexpr std::string_view c_requirementsSID_Patrols = "STR_UNLOCK_CHAPTER_GATE_REQ_PATONLY";
constexpr std::string_view c_requirementsSID_Stars = "STR_UNLOCK_CHAPTER_GATE_REQ_CAMPONLY";
constexpr std::string_view c_requirementsSID_Both = "STR_UNLOCK_CHAPTER_GATE_REQ_BOTH";
constexpr std::string_view c_goldSkipMessageSID = "STR_UNLOCK_CHAPTER_GATE_ORPAYGOLD";
constexpr std::string_view c_unlockSID = "STR_UNLOCK";

// The number becomes part of the text key, so chapter 3 looks up STR_CHAPTER_3.
std::string ChapterName(int chapterID) { return GameText::Get(Culture::Format(c_titleSIDFormat, chapterID)); }

}  // namespace chapter_unlock_options

void UIDialog_ChapterUnlockOptions::Describe(Fields<UIDialog_ChapterUnlockOptions>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_titleText).Required();
    FIELD(m_requirementsText).Required();
    FIELD(m_takeMeButtonText).Required();
    FIELD(m_skipMessageText).Required();
    FIELD(m_skipButtonText).Required();
    OPERATION(OnPressedCancel);
    OPERATION(OnPressedMissionFinder);
    OPERATION(OnPressedSkipButton);
}

void UIDialog_ChapterUnlockOptions::Setup(int chapterID, int goldCost, PurchaseHandler handler) {
    m_chapterID = chapterID;
    m_goldCost = goldCost;
    m_purchaseHandler = std::move(handler);
}

int UIDialog_ChapterUnlockOptions::PatrolMedalsOwned() const { return GameDataUnlocking::GetPatrolMedalCount(); }
int UIDialog_ChapterUnlockOptions::TotalMedalsNeeded() const {
    return GameDataUnlocking::GetPatrolMedalsRequiredForChapter(m_chapterID);
}
int UIDialog_ChapterUnlockOptions::CampaignStarsOwned() const { return GameDataUnlocking::GetCurrentTotalStars(); }
int UIDialog_ChapterUnlockOptions::TotalStarsNeeded() const {
    return GameDataUnlocking::GetStarsRequiredForChapter(m_chapterID);
}

// A deficit of zero or less counts as met. With 10 medals needed and 7 owned, and 30 stars needed
// and 34 owned, the deficits are 3 and -4, which gives PatrolMedals.
UIDialog_ChapterUnlockOptions::RequirementsMode UIDialog_ChapterUnlockOptions::GetCurentReqMode() const {
    const bool medals = PatrolMedalDeficit() > 0, stars = CampaignStarDeficit() > 0;
    if (medals && stars) return RequirementsMode::Both;
    if (medals) return RequirementsMode::PatrolMedals;
    return stars ? RequirementsMode::CampaignStars : RequirementsMode::None;
}

void UIDialog_ChapterUnlockOptions::Open() {
    using namespace chapter_unlock_options;
    ZRUIDialogBase::Open();
    // The base Open has already run here; only the texts and TakeMeThereAction stay as they were.
    if (m_chapterID < 0) return;  // nobody has set it up
    m_titleText->SetText(ChapterName(m_chapterID));
    ShowRequirements();
    m_skipMessageText->SetText(GameText::Format(c_goldSkipMessageSID, m_goldCost));
    m_skipButtonText->SetText(GameText::Get(c_unlockSID) + " " +
                              GameText::GetCurrencyString(ECurrencyType::Hard, m_goldCost));
}

void UIDialog_ChapterUnlockOptions::ShowRequirements() {
    using namespace chapter_unlock_options;
    // Sets the text, the button and its action in one go, so that the button can't name one place
    // and lead to another. A null takeMe leaves TakeMeThereAction empty, and
    // OnPressedMissionFinder then just closes the dialog.
    const auto show = [this](const std::string& requirements, std::string_view takeMeID, void (*takeMe)()) {
        m_requirementsText->SetText(requirements);
        m_takeMeButtonText->SetText(takeMeID.empty() ? "--" : GameText::Get(takeMeID));
        TakeMeThereAction = takeMe;
    };
    switch (GetCurentReqMode()) {
    case RequirementsMode::Both:
        // Stars go in before medals, and the placeholders of the text depend on that order. When
        // both are short, the button leads to the patrols.
        return show(GameText::Format(c_requirementsSID_Both, CampaignStarDeficit(), PatrolMedalDeficit()),
                    c_takeMeToPatrolsSID, TakePlayerToPatrols);
    case RequirementsMode::CampaignStars:
        return show(GameText::Format(c_requirementsSID_Stars, CampaignStarDeficit()), c_takeMeToCampaignSID,
                    TakePlayerToCampaignMap);
    case RequirementsMode::PatrolMedals:
        return show(GameText::Format(c_requirementsSID_Patrols, PatrolMedalDeficit()), c_takeMeToPatrolsSID,
                    TakePlayerToPatrols);
    case RequirementsMode::None: return show("Oops, there are no requirements to display!", {}, nullptr);
    }
}

void UIDialog_ChapterUnlockOptions::OnPressedMissionFinder() {
    if (TakeMeThereAction) TakeMeThereAction();
    Close();
}

void UIDialog_ChapterUnlockOptions::OnPressedSkipButton() {
    // Without a handler no spending is started. The chapter name is looked up here, so the prompt
    // is passed on as already localised. Giving {0} as an argument puts a literal {0} into the
    // finished text, which keeps a placeholder open after this Format.
    if (m_purchaseHandler)
        UIActions::SpendCurrency(
            GameText::Format("STR_UNLOCKITEMFORCURRENCY", chapter_unlock_options::ChapterName(m_chapterID), "{0}"),
            true, m_goldCost, 0, 0, m_purchaseHandler, {.calledFromDialog = true}, /*isAlreadyLocalised*/ true);
    Close();
}

void UIDialog_ChapterUnlockOptions::TakePlayerToPatrols() { UICampaignChapterPanel::OnPressedPatrols(); }
void UIDialog_ChapterUnlockOptions::TakePlayerToCampaignMap() { UICampaignChapterPanel::OnPressedCampaign(); }
