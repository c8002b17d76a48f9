#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "game/foundation/text/ZRLanguages.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/shell/widgets/UISlidingBar.h"

class Image;
class TextLabel;
class UIPlayerLevelDisplay;
class UIRect;
class ZRUIScreenButton;

struct CurrencyBarLockedState {
    bool IsLocked(ECurrencyType type) const;

    bool softCurrencyLocked = false;
    bool hardCurrencyLocked = false;
    bool valourMedalCurrencyLocked = false;
    bool xpBarLocked = false;
};

// The player's level, medals and balances along the top of the screens that ask for it. Balances count towards their
// values. A locked one stands still while rewards are credited, so that they can be revealed one at a time.
class UICurrencyBar final : public UISlidingBar {
public:
    static void Describe(Fields<UICurrencyBar>& f);
    static UICurrencyBar* GetInstance() { return s_Instance; }  // none until its screen group is loaded

    void Show() override;
    void Hide(bool bImmediate) override;
    void RefreshMedals();

    static void OpenScreen(std::string_view name);  // for its buttons
    void SetShopButtonEnabled(bool enabled);
    void SetButtonsEnabled(bool enabled);
    static void EnableButtons(bool enabled) {  // of the bar, if there is one
        if (s_Instance) s_Instance->SetButtonsEnabled(enabled);
    }
    void SetStructuralIntegrityEnabled(bool enabled);
    void SetOptionsButtonVisible(bool visible);
    float GetRightInset() const;  // canvas units by which it ends further left than in the front end

    void LockDisplay(bool softCurrency, bool hardCurrency, bool xpBar);
    void PushLockedState();
    void PopLockedState();
    void RevealCurrency(ECurrencyType curType, int count);  // of a locked one; never more than the player has

    Vec3 GetCurrencySpewDestination(ECurrencyType type) const;  // in the world

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    struct Balance {
        int shown = -1;
        int held = -1;  // what is shown while it is locked
    };

    TextLabel* LabelOf(ECurrencyType type) const;
    void SetLockedState(CurrencyBarLockedState state);
    void UpdateBalances();
    int CountTowards(int iCurr, int iTarget) const;
    void PulseShopGlow();

    static inline Ref<UICurrencyBar> s_Instance;

    Ref<UIPlayerLevelDisplay> m_playerLevelDisplay;
    Ref<TextLabel> m_hardCurrencyValue, m_softCurrencyValue, m_valourMedalCurrencyValue;
    Ref<TextLabel> m_starCountValue, m_patrolCountValue;
    Ref<ZRUIScreenButton> m_shopButton;
    Ref<Image> m_shopButtonGlow;
    Ref<ZRUIScreenButton> m_VIPButton, m_IntegrityButton, m_OptionsButton;
    Ref<UIRect> m_leftPanelOriginTransform, m_mainBarSectionTransform;
    int m_leftSectionWidth = 0;  // canvas units
    int m_leftSectionWidthWithoutOptionsButton = 0;

    std::array<Balance, static_cast<size_t>(ECurrencyType::Count)> m_balances;
    ZRLanguage m_writtenIn = ZRLanguage::None;
    float m_glowTimer = 0;  // seconds
    bool m_optionsButtonVisible = true;
    bool m_bDontAnimateValues = true;
    bool m_structuralIntegrityEnabled = true;
    CurrencyBarLockedState m_lockedState;
    std::vector<CurrencyBarLockedState> m_lockedStateStack;
};
