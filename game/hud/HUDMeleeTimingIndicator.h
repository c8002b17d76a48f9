#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Image;
class ParticleEmitter;
class TextLabel;
class UIRect;
enum class EMeleeOutcomeType;

// The duel's timing bar: two chevrons close in on the middle, where the windows for a hit and a critical hit lie.
// After the tap it says how that went. Windows and positions are shares of its half width.
class HUDMeleeTimingIndicator final : public Component {
public:
    enum class EState { Active, Success, Failure };

    static constexpr float k_fHoldTimerDuration = 1.5f;  // seconds for which an outcome stays

    static void Describe(Fields<HUDMeleeTimingIndicator>& f);

    void Init(bool enemyFirstStrike, float hitWindow, float critWindow);  // for each exchange
    void SetState(float timeOffset);                                      // in every frame while the player may tap
    void SetOutcome(EMeleeOutcomeType outcome);
    void Reset();  // unseen, and with the detailed texts of a miss
    void SetBarColour(Color color);
    void SetChevronColor(Color color);
    void SetDetailedMeleeDescriptionActive(bool active) { m_detailedMeleeBarMissInfoEnabled = active; }
    const std::vector<Ref<Image>>& GetChevrons() const { return m_AllChevrons; }

    void OnLoaded() override { Reset(); }
    void OnLateFrame(float dt) override;

private:
    void ShowHit(bool critical);
    void ShowMiss(EMeleeOutcomeType outcome);
    void Jolt(float t);  // after a tap, from 0 to 1, where all is at rest

    Ref<SceneObject> m_IndicatorRoot;
    Ref<SceneObject> m_BarRoot;   // shaken after a miss; it rests at its parent's origin
    Ref<SceneObject> m_IconRoot;  // bounces after a tap
    Ref<CanvasGroup> m_CanvasGroup;
    Ref<SceneObject> m_LeftChevrons, m_RightChevrons;
    Ref<SceneObject> m_Banner;
    Ref<TextLabel> m_BannerText;
    Ref<UIRect> m_HitRegion, m_CritRegion;
    std::vector<Ref<ParticleEmitter>> m_HitParticles, m_CritParticles;
    std::vector<Ref<Image>> m_AllChevrons, m_RecolourableBarImages;
    Ref<SceneObject> m_EnemyFirstStrike;  // shown in the bar's place
    Ref<CanvasGroup> m_EnemyFirstStrikeGroup;
    Ref<TextLabel> m_EnemyFirstStrikeText;
    Ref<Image> m_FailIcon, m_SuccessIcon;
    Color m_DefaultColor, m_CritColor, m_MissColor;
    float m_HalfWidth = 0;  // canvas units

    EState m_eState = EState::Active;
    bool m_bActive = false;  // a position came in this frame
    bool m_bEnemyFirstStrike = false;
    bool m_detailedMeleeBarMissInfoEnabled = true;
    float m_fNormalizedTime = 1;
    float m_fAlpha = 0;
    float m_fHoldTimer = 0;
};
