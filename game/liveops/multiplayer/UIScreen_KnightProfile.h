#pragma once

#include <memory>
#include <vector>

#include "engine/core/PerRun.h"
#include "game/items/ItemEnums.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class KnightProfile;
class KnightProfileBasicInfo;
class KnightProfileItemSlotButton;
class KnightProfileStatsPanel;
class TextLabel;
class UIRect;
class WargearItemInfoPanel;
class ZRTextCycler;
class ZRTweener;

// The page on which a player's knight is looked at: a friend's, a rival's or one's own. Whoever opens it says whose.
class UIScreen_KnightProfile final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_KnightProfile>& f);
    static void SetKnightProfile(std::shared_ptr<KnightProfile> profile) { Kept().s_profile = std::move(profile); }
    static UIScreen_KnightProfile* GetInstance() { return s_instance; }  // while it is shown

    void OnSlotTapped(ItemSlot slot);  // None for an empty one
    void ToggleLoadoutDisplay();

    void Enter() override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    static constexpr float k_slotsXOfs43 = 335;  // canvas units from the middle, on a narrow screen and on a wide one
    static constexpr float k_slotsXOfs169 = 400;

    struct Statics {
        std::shared_ptr<KnightProfile> s_profile;
        bool s_viewingLoadouts = false;
    };
    static Statics& Kept() { return PerRun<Statics>(); }

    void ShowWho(const KnightProfile& profile);
    void PopulateStatsPanel(const KnightProfile& profile);
    void PlaceSlots();
    void RefreshSlots(ItemSlot selectedSlot);
    void ShowItemDetails(bool show);
    void UpdateToggleLoadoutsButton();

    static inline Ref<UIScreen_KnightProfile> s_instance;

    Ref<KnightProfileBasicInfo> m_friendInfo, m_strangerInfo;  // the first with the name of the account
    Ref<TextLabel> m_titleText;
    Ref<ZRTextCycler> m_cyclingInfoString;
    Ref<KnightProfileStatsPanel> m_statsPanel;
    Ref<SceneObject> m_loadoutRoot;
    Ref<ZRTweener> m_loadoutTweener;
    std::vector<Ref<KnightProfileItemSlotButton>> m_itemSlots;
    Ref<WargearItemInfoPanel> m_selectedItemDetails;
    Ref<UIRect> m_leftSideSlots, m_rightSideSlots;
    Ref<TextLabel> m_toggleLoadoutsButtonText;

    ItemSlot m_selectedSlot = ItemSlot::None;
};
