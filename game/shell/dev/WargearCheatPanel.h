#pragma once

#include <array>

#include "engine/data/Event.h"
#include "engine/scene/Component.h"
#include "game/items/ItemEnums.h"

class TextLabel;

// Lies over the wargear screen while the wargear cheats are on, and dresses the knight in a whole new set.
class WargearCheatPanel final : public Component {
public:
    static constexpr int kWeaponSlots = 4;  // gun, cannon, carapace, melee

    static void Describe(Fields<WargearCheatPanel>& f);

    void OnCreated() override;
    void OnFirstFrame() override;

    void Refresh();
    void RefreshWeaponTemplates();
    void AdjustLevel(int iAdjust);
    void AdjustQuality(int iAdjust);
    void AdjustTier(int iAdjust);
    void CycleWeaponTemplate(int iWeaponSlot);
    void GenerateEquipmentSet();
    void Close();

private:
    ItemSubType ChosenSubType(ItemSlot slot) const;  // None for armour

    Ref<TextLabel> LevelLabel, QualityLabel, TierLabel;
    std::array<Ref<TextLabel>, kWeaponSlots> WeaponTemplateNames;
    Event<> m_onRefresh;  // for the screen below

    std::array<int, kWeaponSlots> m_weaponTemplateIdx{};
    int m_iLevel = 1;
    int m_iQuality = 0;  // added to each roll
    int m_iTier = 0;     // 0: whatever set is drawn
};
