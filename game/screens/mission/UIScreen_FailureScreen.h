#pragma once

#include "game/items/Forward.h"
#include "game/ui/screens/UIScreen.h"

class Image;
class LostLootDisplay;
class TextLabel;
class UIAdButton;
class UINavButton;
class ZRTextCycler;
class ZRUIDialogDefinition;
enum class ELootNagFunction;

// Why a mission was lost, and some advice. Whoever had passed a checkpoint may revive, and keeps the crates then.
class UIScreen_FailureScreen : public UIScreen {
public:
    static constexpr float k_centredDialogPanelX = 0;  // canvas units
    static constexpr float k_offsetDialogPanelX = -180;
    static constexpr float k_reviveInfoMessageTime = 2.5f;  // seconds; the cycler's own time

    static void Describe(Fields<UIScreen_FailureScreen>& f);

    void ReviveButtonPressed();
    virtual void RestartButtonPressed();  // if the knight is fit for it
    void ContinueButtonPressed();         // gives up
    void DisplayAdvertDialog() { WatchAdForFreeRevive(); }

    void Enter() override;
    void OnFrame(float dt) override;

private:
    void ShowTip();
    void ShowReviveOffer(bool allowed);
    void SetReviveInfoMessages();
    void UpdateAdvertButton();
    void GoToShop();
    void WatchAdForFreeRevive();
    void GrantFreeRevive();
    bool DoLootReviveNag(ELootNagFunction function);
    void RequestRestartMission();
    void RestartMission();
    void DoContinue();
    void OnExitScreen();

    Ref<SceneObject> m_lostLootPanel;
    Ref<TextLabel> m_reasonLabel;
    Ref<SceneObject> m_dialoguePanel;  // the tip; it makes room for the crates
    Ref<TextLabel> m_dialogueText;
    Ref<Image> m_dialogueImage;
    Ref<UINavButton> m_abortButton, m_restartButton, m_reviveButton;
    Ref<TextLabel> m_reviveButtonText;
    Ref<ZRTextCycler> m_reviveInfoTextCycler;
    Ref<SceneObject> m_firstFallNote;  // why nothing but a revive can be chosen; may be none
    Ref<LostLootDisplay> m_lostLootDisplay;
    Ref<ZRUIDialogDefinition> m_lootReviveNag;
    Ref<ZRUIDialogDefinition> m_buyRevivesDialogDefinition;  // may be none
    Ref<UIAdButton> m_videoAdButton;

    ItemList m_lostLoot;
    int m_reviveCost = 1;
    bool m_hasLostLoot = false;
};
