/*
 * Declares a dialog that works out its requirements from the player's current medals and stars
 * whenever it is asked, and keeps only the chapter, the price and two callbacks between calls.
 */
#pragma once

#include <functional>

#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;

// Says what a closed chapter still needs, leads to where that is won, and offers to open it for gold.
class UIDialog_ChapterUnlockOptions final : public ZRUIDialogBase {
public:
    // Names what the player is still short of, not all that the chapter asks for.
    enum class RequirementsMode { PatrolMedals, CampaignStars, Both, None };
    using PurchaseHandler = UIPurchaseHelper::PurchaseFlowCompletedFunc;

    static void Describe(Fields<UIDialog_ChapterUnlockOptions>& f);

    // Only stores its arguments. The texts are put together in Open, so a call while the dialog is
    // showing doesn't change them.
    void Setup(int chapterID, int goldCost, PurchaseHandler handler);  // before each opening

    void OnPressedCancel() { Close(); }
    void OnPressedMissionFinder();
    void OnPressedSkipButton();

    int PatrolMedalsOwned() const;
    int TotalMedalsNeeded() const;
    int PatrolMedalDeficit() const { return TotalMedalsNeeded() - PatrolMedalsOwned(); }  // below 0: more than enough
    int CampaignStarsOwned() const;
    int TotalStarsNeeded() const;
    int CampaignStarDeficit() const { return TotalStarsNeeded() - CampaignStarsOwned(); }
    RequirementsMode GetCurentReqMode() const;

    static void TakePlayerToPatrols();
    static void TakePlayerToCampaignMap();

    using ZRUIDialogBase::Open;
    void Open() override;

private:
    void ShowRequirements();

    Ref<TextLabel> m_titleText, m_requirementsText, m_takeMeButtonText, m_skipMessageText, m_skipButtonText;

    int m_chapterID = -1;
    int m_goldCost = 0;
    PurchaseHandler m_purchaseHandler;
    // Chosen by ShowRequirements to match the button's text; empty when nothing is missing.
    std::function<void()> TakeMeThereAction;
};
