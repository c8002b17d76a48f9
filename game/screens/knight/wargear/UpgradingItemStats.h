#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"

class ItemUpgradeDots;
class TextLabel;
class ZRTweenerExtended;

// One of the two panels between which an upgrade happens: the item as it is, or as it would be.
class UpgradingItemStats final : public Component {
public:
    static constexpr float c_minHeight = 250;  // canvas units, as is the next
    static constexpr float c_heightOffsetFromText = 105;

    static void Describe(Fields<UpgradingItemStats>& f);

    struct Proposal {
        int gearScore = 0;
        int numUpgrades = 0;        // that the item would then have had
        int requiredGearScore = 0;  // of the mission; 0 shows none
        bool fallsShort = false;    // colours that as a warning
    };

    void ShowAsExistingItem(const InventoryItem& item);
    void ShowAsFutureItem(const InventoryItem& item, const Proposal& proposal);
    void DemoteToPastItem();  // greyed out, once the upgrade is done
    void TriggerUpgradedEffects();
    void Show();
    void Hide();

    void TurnOnOrOffAllParticles(bool on);
    void TurnOnAllParticles() { TurnOnOrOffAllParticles(true); }
    void TurnOffAllParticles() { TurnOnOrOffAllParticles(false); }
    void StartGlowPulse() { StartTween(m_glowTweener); }
    void ResetGlowTween() { ResetTween(m_glowTweener); }
    void StartScalePulse() { StartTween(m_scaleTweener); }
    void ResetScaleTween() { ResetTween(m_scaleTweener); }

    void HORRIBLE_ResizeTransformBasedOnText();
    void HORRIBLE_ResizeToMinimum();

    TextLabel* GetGearscoreText() const { return m_gearScoreText; }
    TextLabel* GetStatsText() const { return m_statsText; }
    TextLabel* GetRequirementsText() const { return m_requirementText; }

private:
    static void StartTween(ZRTweenerExtended* tweener);
    static void ResetTween(ZRTweenerExtended* tweener);
    void SetHeight(float height);

    Ref<TextLabel> m_titleText;
    Ref<TextLabel> m_gearScoreText;
    Ref<ItemUpgradeDots> m_upgradeDots;
    Ref<TextLabel> m_statsText;
    Ref<SceneObject> m_questionMark;
    Ref<TextLabel> m_requirementText;
    Ref<SceneObject> m_obscuringElement;
    std::vector<Ref<SceneObject>> m_hits, m_sparkles;  // particles
    Ref<ZRTweenerExtended> m_glowTweener;
    Ref<ZRTweenerExtended> m_scaleTweener;
    std::string m_currentTitleID = "STR_UPGRADE_CURRENT_STATS_UC";
    std::string m_futureTitleID = "STR_UPGRADE_UPGRADED_STATS_UC";
};
