#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"

class GameDataLevel;
class GameDataPatrol;
class Image;
class MissionIcons;
class Sprite;
class TextLabel;
class UINavButton;
class UIRect;
class ZRTweenAlpha;
class ZRTweenerExtended;
class ZRUIDialogDefinition;
class ZRUIScreenButton;

// Whatever on the campaign map is set up each time that the map is entered.
class UICampaignMapComponent : public Component {
public:
    static void Describe(Fields<UICampaignMapComponent>& f);
    virtual void SetUp(bool /*fullRefresh*/) {}
};

// The label of a mission on the campaign map, at the end of a line from its 3D model. The map hands its buttons out to
// the missions in view in every frame, so one may show another mission in the next. A tap picks the mission.
class UICampaignMissionButton final : public UICampaignMapComponent {
public:
    // A part that makes room for the "new" marker.
    struct ObjectPosToggler {
        static void Describe(Fields<ObjectPosToggler>& f);
        void Move();
        void Reset();

        Ref<UIRect> m_transform;
        Vec2 m_originalPos, m_nudgeOffset;
        bool m_isToggled = false;
    };

    static void Describe(Fields<UICampaignMissionButton>& f);

    void SetUp(bool fullRefresh) override;
    void SetID(std::string_view missionID);
    const std::string& GetID() const { return m_missionID; }
    void SetLabelOffset(Vec2 offset) { m_labelOffset = offset; }
    void SelectThisMission();

    bool IsWaitingToPlayUnlockAnim() const { return m_needToPlayUnlockAnim; }
    bool IsPlayingUnlockAnim() const { return m_unlockingInProgress; }
    void AllowUnlockAnimToBePlayed();

    SpecialMissionType GetSpecialMissionType() const { return m_specialMissionType; }
    ZRUIScreenButton* ZRUIButton() const;
    UIRect& CachedRect() const { return *m_cachedRectTrans; }

    // The rescan of a patrol. The button may show another mission by the time that the player has made up his mind, so
    // they are told which one was tapped.
    static void Hurry(int missionIndex, int hardCurrencyCost);
    static void FreeHurry(int missionIndex) { RechargePatrol(missionIndex); }
    static void PurchaseSuccessful(int missionIndex, int hardCurrencyCost);
    static void RechargePatrol(int missionIndex);

    void BeginSpecialMission();
    void BeginSpecialMissionIntegrityOK();
    static void ActuallyEnterSpecialMission();

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    // What the texts say now, so that they are only put together when that changes.
    struct Shown {
        int starsEarned = -1, starsPossible = -1;
        int patrolSeed = 0;
        int threat = -1;
        int64_t secondsLeft = -1;
        bool recharged = false;
    };

    GameDataLevel* Level() const;
    void Refresh(bool fullRefresh);
    ZRTweenAlpha* TitleTween() const;
    void BeginUnlockAnim();
    void AdvanceUnlockAnim();
    void EndUnlockAnim();
    void RefreshNewMarker();
    void SetUpMissing();
    void SetUpCampaign(const GameDataLevel& level, bool fullRefresh);
    void SetUpLockedCampaign();
    void RefreshStars(const GameDataLevel& level);
    void RefreshChallengeIcons(const GameDataLevel& level, bool fullRefresh);
    void SetUpPatrol(GameDataPatrol& patrol, bool fullRefresh);
    void ShowRecharged(GameDataPatrol& patrol);
    void ShowRecharging(const GameDataPatrol& patrol);
    void ShowPatrolLocked(const GameDataPatrol& patrol);
    void LayOutLine();
    void SetWidth(float width);
    void SelectPatrol(GameDataPatrol& patrol);
    void OfferRescan();
    void GoToDetails();

    Ref<SceneObject> m_standardMissionRoot, m_patrolMissionRoot;
    Ref<SceneObject> m_patrolLockedGroup, m_patrolUnlockedGroup;
    Ref<TextLabel> m_patrolTitle, m_patrolSubtitle, m_patrolLockedMsg, m_patrolTimer, m_patrolScanNow;
    Ref<UINavButton> m_button;
    std::string m_missionID;
    Ref<TextLabel> m_missionTitle;  // its parent has a CanvasGroup and a ZRTweenAlpha
    Ref<SceneObject> m_newIndicatorPatrol, m_newIndicatorCampaign;
    std::vector<ObjectPosToggler> m_thingsThatMoveWhenNew;
    Ref<ZRTweenerExtended> m_primaryTweener;
    Ref<TextLabel> m_rewardCountLabel;
    Ref<Image> m_crateIcon, m_starsIcon, m_lockedIcon;
    Ref<SceneObject> m_challengeIconRoot;  // an image for each challenge
    Color m_notClearedColor, m_clearedColor, m_3starColor;
    Ref<MissionIcons> m_missionIcons;
    float m_dotSpinSpeed = 25;  // degrees per second
    Ref<SceneObject> m_startDot;
    // The line's two forms: to the side, and straight up or down.
    std::array<Ref<SceneObject>, 2> m_lineRoots;
    std::array<Ref<UIRect>, 2> m_lineScaleables;
    std::array<Ref<SceneObject>, 2> m_attachPoints;
    Curve m_buttonPanelWidthCurve;  // 0 to 1 over the unlock animation
    std::shared_ptr<Sprite> m_unlockedPadlockIcon;
    Curve m_unlockingPadlockAnimCurve;    // canvas units up
    float m_distanceToPopLockOff = 0.6f;  // canvas units to the side, per second
    Ref<ZRUIDialogDefinition> m_specialMissionDialogDefinition;

    int m_missionIndex = -1;
    std::string m_currentMissionID;  // at the last full set-up
    bool m_isPatrolMission = false;
    Vec2 m_labelOffset{1};  // from the model to the label, in units of 64 canvas units
    bool m_hasNewlyUnlockedChallenge = false;
    bool m_unlocked = false;
    bool m_highlight = false;
    SpecialMissionType m_specialMissionType = SpecialMissionType::None;
    int m_hardCurrencyHurryCost = 0;
    Shown m_shown;

    bool m_allowedToPlayUnlockAnim = false;
    bool m_needToPlayUnlockAnim = false;
    bool m_unlockingInProgress = false;
    bool m_glowAudioPlayed = false;
    float m_unlockingAnimTimer = 0;  // seconds
    Vec2 m_initialPadlockPosition;   // in its button
    std::shared_ptr<Sprite> m_lockedPadlockIcon;
    Ref<UIRect> m_cachedRectTrans;
};
