#include "game/screens/mission/map/UICampaignMissionButton.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionIcons.h"
#include "game/screens/mission/map/UIDialog_PatrolRescan.h"
#include "game/screens/mission/map/UIDialog_SpecialMission.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"

namespace campaign_mission_button {

constexpr float kWidthWhenLocked = 140;                        // canvas units
constexpr float kWidthWhenUnlocked = 360;                      // canvas units
constexpr float kunlockAnimTime = 1;                           // seconds
constexpr float kPadlockFade = 0.75f;                          // seconds
constexpr float kPadlockSpin = 180;                            // degrees per second
constexpr float kGlowPlayTime = 0.3f;                          // seconds into the animation
constexpr float kOffsetUnit = 64;                              // canvas units
constexpr float kTweenDelay = 0.2f;                            // seconds from one button to the next
constexpr int kNextMissionPriority = 2, kMissionPriority = 1;  // for a selection by keys
constexpr std::string_view kPadlockAudioID = "FrontEnd_Padlock";
constexpr std::string_view kGlowAudioID = "FrontEnd_Mission_Glow";

CanvasGroup* GroupAround(const TextLabel* title) {
    return title && title->Object().Parent() ? title->Object().Parent()->Get<CanvasGroup>() : nullptr;
}

void SetAlpha(const SceneObject* object, float alpha) {
    if (CanvasGroup* group = object ? object->Get<CanvasGroup>() : nullptr) group->SetAlpha(alpha);
}

void Mirror(SceneObject* object, Vec3 scale) {
    if (object && object->LocalScale() != scale) object->SetLocalScale(scale);
}

std::string_view WhyLocked(GameDataPatrol::EPatrolLockedReason reason) {
    using enum GameDataPatrol::EPatrolLockedReason;
    switch (reason) {
    case None: break;
    case CampaignProgression_1: return "STR_PATROLSLOT_PROGRESSION_1_UNLOCK_MSG";
    case CampaignProgression_2: return "STR_PATROLSLOT_PROGRESSION_2_UNLOCK_MSG";
    case VIPLevel2: return "STR_PATROLSLOT_VIP_UNLOCK_MSG_R2";
    case VIPLevel3: return "STR_PATROLSLOT_VIP_UNLOCK_MSG";
    }
    return {};
}

GameDataPatrol* PatrolAt(int missionIndex) {
    const GameDataLevel* level = GameData::GetInstance().GetLevel(missionIndex);
    return level ? level->GetPatrol() : nullptr;
}

}  // namespace campaign_mission_button

void UICampaignMapComponent::Describe(Fields<UICampaignMapComponent>& f) { f.Base<Component>(); }

void UICampaignMissionButton::ObjectPosToggler::Describe(Fields<ObjectPosToggler>& f) {
    FIELD(m_transform);
    FIELD(m_originalPos);
    FIELD(m_nudgeOffset);
}

void UICampaignMissionButton::ObjectPosToggler::Move() {
    if (m_isToggled || !m_transform) return;
    m_transform->SetAnchoredPosition(m_originalPos + m_nudgeOffset);
    m_isToggled = true;
}

void UICampaignMissionButton::ObjectPosToggler::Reset() {
    if (!m_isToggled || !m_transform) return;
    m_transform->SetAnchoredPosition(m_originalPos);
    m_isToggled = false;
}

void UICampaignMissionButton::Describe(Fields<UICampaignMissionButton>& f) {
    f.Base<UICampaignMapComponent>();
    FIELD(m_standardMissionRoot).Required();
    FIELD(m_patrolMissionRoot).Required();
    FIELD(m_patrolLockedGroup).Required();
    FIELD(m_patrolUnlockedGroup).Required();
    FIELD(m_patrolTitle);
    FIELD(m_patrolSubtitle).Required();
    FIELD(m_patrolLockedMsg);
    FIELD(m_patrolTimer).Required();
    FIELD(m_patrolScanNow).Required();
    FIELD(m_button).Required();
    FIELD(m_missionID);
    FIELD(m_missionTitle).Required();
    FIELD(m_newIndicatorPatrol);
    FIELD(m_newIndicatorCampaign);
    FIELD(m_isPatrolMission);
    FIELD(m_thingsThatMoveWhenNew);
    FIELD(m_primaryTweener);
    FIELD(m_rewardCountLabel).Required();
    FIELD(m_crateIcon);
    FIELD(m_starsIcon);
    FIELD(m_lockedIcon).Required();
    FIELD(m_challengeIconRoot).Required();
    FIELD(m_notClearedColor);
    FIELD(m_clearedColor);
    FIELD(m_3starColor);
    FIELD(m_missionIcons);
    FIELD(m_dotSpinSpeed);
    FIELD(m_startDot);
    FIELD(m_lineRoots);
    FIELD(m_lineScaleables);
    FIELD(m_attachPoints);
    FIELD(m_buttonPanelWidthCurve);
    FIELD(m_unlockedPadlockIcon);
    FIELD(m_unlockingPadlockAnimCurve);
    FIELD(m_distanceToPopLockOff);
    FIELD(m_specialMissionDialogDefinition);
    OPERATION(SelectThisMission);
}

GameDataLevel* UICampaignMissionButton::Level() const { return GameData::GetInstance().GetLevel(m_missionIndex); }
ZRUIScreenButton* UICampaignMissionButton::ZRUIButton() const { return m_button; }

void UICampaignMissionButton::OnCreated() {
    m_cachedRectTrans = &UIRect::Of(Object());
    m_lockedPadlockIcon = m_lockedIcon->GetSprite();
    m_initialPadlockPosition = m_lockedIcon->GetRect().AnchoredPosition();
    m_missionIndex = GameData::GetInstance().GetLevelIndexByID(m_missionID);
    if (Level())
        SetUp(false);
    else
        SetUpMissing();
    if (m_startDot) m_startDot->Turn(Math::AngleAxis(SharedRandom::Range(0.f, 360.f), Math::kForward));
}

void UICampaignMissionButton::OnFrame(float dt) {
    GameDataPatrol* patrol = m_isPatrolMission && Level() ? Level()->GetPatrol() : nullptr;
    if (patrol && m_unlocked && patrol->NeedsRefresh()) patrol->Refresh();  // a closed slot would keep a region taken
    if (m_startDot) m_startDot->Turn(Math::AngleAxis(m_dotSpinSpeed * dt, Math::kForward));
}

// Which mission

void UICampaignMissionButton::SetID(std::string_view missionID) {
    m_missionID = missionID;
    m_missionIndex = GameData::GetInstance().GetLevelIndexByID(missionID);
    SetUp(false);
}

void UICampaignMissionButton::SetUp(bool fullRefresh) {
    if (m_missionID != m_currentMissionID) {
        m_currentMissionID = m_missionID;
        fullRefresh = true;
        m_allowedToPlayUnlockAnim = false;
        if (m_unlockingInProgress) EndUnlockAnim();
    }
    const GameDataLevel* level = Level();
    const bool unlocked = level && level->GetUnlocked();
    m_isPatrolMission = level && level->GetPatrol();
    m_hasNewlyUnlockedChallenge = level && level->HasANewlyUnlockedChallenge();
    m_highlight = unlocked && !m_isPatrolMission && level->GetStoryStars() == 0;
    if (unlocked == m_unlocked && !fullRefresh) return Refresh(false);

    m_unlocked = unlocked;
    m_needToPlayUnlockAnim = level && level->GetNeedToPlayUnlockAnimOnMap();
    if (CanvasGroup* group = campaign_mission_button::GroupAround(m_missionTitle))
        group->SetAlpha(m_needToPlayUnlockAnim ? 0 : 1);
    Refresh(true);
}

void UICampaignMissionButton::Refresh(bool fullRefresh) {
    using namespace campaign_mission_button;
    GameDataLevel* level = Level();
    if (level && m_allowedToPlayUnlockAnim && m_needToPlayUnlockAnim) {
        BeginUnlockAnim();
        fullRefresh = true;
    }
    if (fullRefresh) {
        m_shown = {};
        LayOutLine();
    }
    if (!level) {
        if (fullRefresh) SetUpMissing();
        return;
    }

    m_specialMissionType =
        level->GetChallenge(0) ? level->GetChallenge(0)->GetSpecialMissionType() : SpecialMissionType::None;
    if (GameDataPatrol* patrol = level->GetPatrol())
        SetUpPatrol(*patrol, fullRefresh);
    else
        SetUpCampaign(*level, fullRefresh);
    m_button->SetHighlighted(m_highlight && !m_needToPlayUnlockAnim);
    m_button->SetStartPriority(m_highlight ? kNextMissionPriority : m_unlocked ? kMissionPriority : 0);
    if (fullRefresh) {
        m_button->Object().SetName("MissionButton" + m_missionID);
        const bool isWide = (m_unlocked || m_isPatrolMission) && !m_needToPlayUnlockAnim;
        if (!m_unlockingInProgress) SetWidth(isWide ? kWidthWhenUnlocked : kWidthWhenLocked);
    }
    if (m_unlockingInProgress) AdvanceUnlockAnim();
    RefreshNewMarker();
    if (m_primaryTweener) m_primaryTweener->delay = static_cast<float>(Object().SiblingIndex()) * kTweenDelay;
}

void UICampaignMissionButton::SetWidth(float width) {
    UIRect& rect = UIRect::Of(m_button->Object());
    if (rect.Width() != width) rect.SetSize(Axis::Horizontal, width);
}

void UICampaignMissionButton::LayOutLine() {
    using namespace campaign_mission_button;
    const Vec2 size = glm::abs(m_labelOffset);
    const int variant = size.x < 1 ? 1 : 0;
    const Vec3 scale(m_labelOffset.x < 0 ? -1 : 1, m_labelOffset.y < 0 ? -1 : 1, 1);
    SceneUtil::ShowOnly(m_lineRoots, variant);
    Mirror(m_lineRoots[variant], scale);
    Mirror(m_attachPoints[variant], scale);  // back again, for what hangs on it
    if (UIRect* line = m_lineScaleables[variant]) {
        if (variant == 0) line->SetSize(Axis::Horizontal, std::max(size.x, 1.f) * kOffsetUnit);
        line->SetSize(Axis::Vertical, std::max(size.y, 1.f) * kOffsetUnit);
    }
    if (!m_attachPoints[variant]) return;
    m_button->Object().SetParent(m_attachPoints[variant], Keep::LocalPlace);
    UIRect::Of(m_button->Object()).SetAnchoredPosition({});
}

void UICampaignMissionButton::RefreshNewMarker() {
    const bool isNew = m_hasNewlyUnlockedChallenge && (m_button->InteractableFlag() || m_isPatrolMission);
    SceneUtil::SetActive(m_newIndicatorPatrol, isNew && m_isPatrolMission);
    SceneUtil::SetActive(m_newIndicatorCampaign, isNew && !m_isPatrolMission);
    for (ObjectPosToggler& part : m_thingsThatMoveWhenNew) isNew ? part.Move() : part.Reset();
}

// The unlock animation

void UICampaignMissionButton::AllowUnlockAnimToBePlayed() {
    m_allowedToPlayUnlockAnim = true;
    if (GameDataLevel* level = Level()) level->ClearNeedToPlayUnlockAnim(0);
}

ZRTweenAlpha* UICampaignMissionButton::TitleTween() const {
    return m_missionTitle->Object().Parent()->Get<ZRTweenAlpha>();
}

void UICampaignMissionButton::BeginUnlockAnim() {
    using namespace campaign_mission_button;
    m_allowedToPlayUnlockAnim = m_needToPlayUnlockAnim = false;
    m_unlockingInProgress = m_unlocked = true;
    m_unlockingAnimTimer = 0;
    m_lockedIcon->SetSprite(m_unlockedPadlockIcon);
    m_lockedIcon->FadeRendererAlpha(0, kPadlockFade);
    ZRAudio::Play2D(kPadlockAudioID);
    ZRTweenAlpha* tween = TitleTween();
    if (m_isPatrolMission || !tween) return;
    tween->SetEnabled(true);
    tween->RestartWithDelay(true);
}

void UICampaignMissionButton::AdvanceUnlockAnim() {
    using namespace campaign_mission_button;
    const UIScreen_CampaignMap* screen = UIScreen_CampaignMap::GetInstance();
    SceneUtil::SetActive(m_lockedIcon, !screen || screen->ScreenIsSettled());
    m_unlockingAnimTimer += RealTime::deltaTime();
    const float timer = m_unlockingAnimTimer;
    SetWidth(Math::Lerp(kWidthWhenLocked, kWidthWhenUnlocked, m_buttonPanelWidthCurve.Evaluate(timer)));
    SetAlpha(m_isPatrolMission ? m_patrolMissionRoot : m_standardMissionRoot, timer);
    m_lockedIcon->GetRect().SetAnchoredPosition(
        m_initialPadlockPosition + Vec2(m_distanceToPopLockOff * timer, m_unlockingPadlockAnimCurve.Evaluate(timer)));
    m_lockedIcon->Object().SetLocalRotation(Math::AngleAxis(kPadlockSpin * timer, Math::kForward));
    if (timer >= kGlowPlayTime && !std::exchange(m_glowAudioPlayed, true)) ZRAudio::Play2D(kGlowAudioID);
    if (timer >= kunlockAnimTime) EndUnlockAnim();
}

void UICampaignMissionButton::EndUnlockAnim() {
    m_unlockingInProgress = m_glowAudioPlayed = false;
    m_unlockingAnimTimer = 0;
    campaign_mission_button::SetAlpha(m_patrolMissionRoot, 1);
    campaign_mission_button::SetAlpha(m_standardMissionRoot, 1);
    if (ZRTweenAlpha* tween = TitleTween()) tween->SetEnabled(false);
    if (CanvasGroup* group = campaign_mission_button::GroupAround(m_missionTitle)) group->SetAlpha(1);
    m_lockedIcon->Object().SetActive(false);
    m_lockedIcon->SetSprite(m_lockedPadlockIcon);
    m_lockedIcon->FadeRendererAlpha(1, 0);
    m_lockedIcon->GetRect().SetAnchoredPosition(m_initialPadlockPosition);
    m_lockedIcon->Object().SetLocalRotation({});
}

// A story mission

void UICampaignMissionButton::SetUpMissing() {
    using namespace campaign_mission_button;
    m_missionTitle->SetText("Mission not found!");
    for (Image* image : {m_starsIcon.Get(), m_crateIcon.Get(), m_lockedIcon.Get()}) SceneUtil::SetActive(image, false);
    m_rewardCountLabel->Object().SetActive(false);
}

void UICampaignMissionButton::SetUpLockedCampaign() {
    using namespace campaign_mission_button;
    m_standardMissionRoot->SetActive(true);
    m_patrolMissionRoot->SetActive(false);
    m_missionTitle->Object().SetActive(false);
    m_rewardCountLabel->Object().SetActive(false);
    SceneUtil::SetActive(m_starsIcon, false);
    SceneUtil::SetActive(m_crateIcon, false);
    SceneUtil::SetActive(m_lockedIcon, true);
    m_challengeIconRoot->SetActive(false);
}

void UICampaignMissionButton::SetUpCampaign(const GameDataLevel& level, bool fullRefresh) {
    using namespace campaign_mission_button;
    if (!m_unlocked) {
        if (fullRefresh) SetUpLockedCampaign();
        return;
    }
    if (fullRefresh) {
        const bool isSpecial = m_specialMissionType != SpecialMissionType::None;
        m_standardMissionRoot->SetActive(true);
        m_patrolMissionRoot->SetActive(false);
        std::string title = m_specialMissionType == SpecialMissionType::Overkill
                                ? GameText::Get(level.GetName() + "_SHORT")
                                : level.GetMissionTitle();
        if (!GameDataUnlocking::GetLevelEnabled(m_missionIndex))
            title = level.GetMissionTitle() + " <#ff0000>(NOT IMPLEMENTED)";
        m_missionTitle->SetText(title);
        SceneUtil::SetActive(m_lockedIcon, m_needToPlayUnlockAnim || m_unlockingInProgress);
        m_rewardCountLabel->Object().SetActive(true);
        SceneUtil::SetActive(m_crateIcon, isSpecial);
        SceneUtil::SetActive(m_starsIcon, !isSpecial);
        m_missionTitle->Object().SetActive(true);
        m_challengeIconRoot->SetActive(true);
    }
    RefreshStars(level);
    RefreshChallengeIcons(level, fullRefresh);
}

void UICampaignMissionButton::RefreshStars(const GameDataLevel& level) {
    int earned = 0, possible = 0;
    if (m_specialMissionType != SpecialMissionType::None) {
        earned = level.GetChallenge(0)->GetBonusItemLootedCount() > 0 ? 1 : 0;
        possible = 1;
    } else {
        for (const auto& challenge : level.GetChallenges()) {
            if (!challenge->GetUnlocked()) continue;
            earned += challenge->GetBestStars();
            possible += GameDataChallenge::kMaxStars;
        }
    }
    if (earned == m_shown.starsEarned && possible == m_shown.starsPossible) return;
    m_shown.starsEarned = earned;
    m_shown.starsPossible = possible;
    m_rewardCountLabel->SetText(GameText::Format("STR_FORMAT_INT_OF_INT", earned, possible));
    m_rewardCountLabel->SetColor(earned == possible ? m_3starColor : m_notClearedColor);
}

void UICampaignMissionButton::RefreshChallengeIcons(const GameDataLevel& level, bool fullRefresh) {
    for (int i = 0; i < m_challengeIconRoot->ChildCount(); ++i) {
        SceneObject& child = m_challengeIconRoot->Child(i);
        const GameDataChallenge* challenge = level.GetChallenge(i);
        child.SetActive(challenge && challenge->GetUnlocked());
        Image* icon = child.Get<Image>();
        if (!challenge || !icon) continue;
        if (fullRefresh && m_missionIcons) icon->SetSprite(m_missionIcons->GetSprite(challenge->GetID()));
        const int stars = challenge->GetBestStars();
        icon->SetColor(stars == 1                              ? m_clearedColor
                       : stars == GameDataChallenge::kMaxStars ? m_3starColor
                                                               : m_notClearedColor);
    }
}

// A patrol

void UICampaignMissionButton::SetUpPatrol(GameDataPatrol& patrol, bool fullRefresh) {
    if (fullRefresh) {
        patrol.SetMissionId(m_missionID);
        m_standardMissionRoot->SetActive(false);
        m_patrolMissionRoot->SetActive(true);
        m_patrolUnlockedGroup->SetActive(m_unlocked);
        m_patrolLockedGroup->SetActive(!m_unlocked);
        SceneUtil::SetActive(m_lockedIcon, m_needToPlayUnlockAnim || m_unlockingInProgress);
    }
    if (!m_unlocked) {
        if (fullRefresh) ShowPatrolLocked(patrol);
        m_hasNewlyUnlockedChallenge = false;
        return;
    }
    const bool recharged = patrol.HasRecharged();
    if (fullRefresh || recharged != m_shown.recharged) {
        m_shown = {.recharged = recharged};
        m_patrolSubtitle->Object().SetActive(recharged);
        m_patrolTimer->Object().SetActive(!recharged);
        m_patrolScanNow->Object().SetActive(!recharged);
    }
    if (recharged)
        ShowRecharged(patrol);
    else
        ShowRecharging(patrol);
}

void UICampaignMissionButton::ShowRecharged(GameDataPatrol& patrol) {
    using namespace campaign_mission_button;
    if (patrol.NeedsRefresh()) patrol.Refresh();
    const int threat = patrol.GetThreatLevel(false);
    if (patrol.GetSeed() == m_shown.patrolSeed && threat == m_shown.threat) return;
    m_shown.patrolSeed = patrol.GetSeed();
    m_shown.threat = threat;
    SceneUtil::SetText(m_patrolTitle, patrol.GetObfuscatedName());
    SceneUtil::SetText(m_patrolSubtitle,
                       GameText::Format("STR_PATROL_THREAT_LEVEL", GameText::Get(patrol.GetThreatString(false))));
}

void UICampaignMissionButton::ShowRecharging(const GameDataPatrol& patrol) {
    using namespace campaign_mission_button;
    m_hasNewlyUnlockedChallenge = false;
    m_hardCurrencyHurryCost = CoreValues::Get().Patrols.RechargeCost;
    const TimeSpan left = patrol.GetRechargeTimeRemaining();
    const auto seconds = static_cast<int64_t>(left.TotalSeconds());
    if (seconds == m_shown.secondsLeft) return;
    m_shown.secondsLeft = seconds;
    SceneUtil::SetText(m_patrolTitle, GameText::Get("STR_FINDING_NEW_SECTOR"));
    SceneUtil::SetText(m_patrolTimer, GameText::GetHoursMinsSecs(left.Hours(), left.Minutes(), left.Seconds()));
    SceneUtil::SetText(m_patrolScanNow, GameText::Format("STR_RESCAN_NOW_BTN", ""));
}

void UICampaignMissionButton::ShowPatrolLocked(const GameDataPatrol& patrol) {
    using namespace campaign_mission_button;
    const std::string_view why = WhyLocked(patrol.GetLockedReason());
    if (!why.empty()) SceneUtil::SetText(m_patrolLockedMsg, GameText::Get(why));
}

// A tap

void UICampaignMissionButton::SelectThisMission() {
    const UIScreen_CampaignMap* screen = UIScreen_CampaignMap::GetInstance();
    GameDataLevel* level = Level();
    if (!level || (screen && screen->IsBeingDragged())) return;  // the button has moved along under the finger
    if (GameDataPatrol* patrol = level->GetPatrol()) return SelectPatrol(*patrol);
    if (!level->GetUnlocked()) return ZRAudio::PlayUIButtonSound(EUIButtonAudio::Denied);
    if (m_specialMissionType == SpecialMissionType::None) return GoToDetails();

    if (!PerformanceManager::AllowHighSpecSpecialMissions()) return;
    UIActions_Missions::SetCurrentMission(m_missionIndex);
    if (MapElements* map = MapElements::GetInstance()) map->AssignFocusMission(m_missionIndex);
    UIActions_Missions::SetSelectedChallengeIndex(0);
    ZRAudio::PlayUIButtonSound(EUIButtonAudio::Nav);
    BeginSpecialMission();
}

void UICampaignMissionButton::GoToDetails() {
    UIActions_Missions::SetCurrentMission(m_missionIndex);
    if (MapElements* map = MapElements::GetInstance()) {
        map->AssignFocusMission(m_missionIndex);
        map->ModifyNextCameraPositionToPointAtMissionModel("FEScreen_MissionDetails");
    }
    UIActions::GoToScreen("MissionDetails");
    ZRAudio::PlayUIButtonSound(EUIButtonAudio::Nav);
}

void UICampaignMissionButton::SelectPatrol(GameDataPatrol& patrol) {
    using enum GameDataPatrol::EPatrolLockedReason;
    if (!patrol.GetUnlocked()) {
        const GameDataPatrol::EPatrolLockedReason reason = patrol.GetLockedReason();
        if (reason == VIPLevel2 || reason == VIPLevel3) UIActions::GoToScreen("VIP");
        return;
    }
    if (!patrol.HasRecharged()) return OfferRescan();
    patrol.SetAppropriateEnemyLevel();
    GoToDetails();
}

void UICampaignMissionButton::Hurry(int missionIndex, int hardCurrencyCost) {
    UIActions::SpendCurrency("STR_RESCAN_NOW_BTN", true, hardCurrencyCost, 0, 0,
                             [=] { PurchaseSuccessful(missionIndex, hardCurrencyCost); }, {.isStillNeeded = [=] {
                                 const GameDataPatrol* patrol = campaign_mission_button::PatrolAt(missionIndex);
                                 return patrol && !patrol->HasRecharged();
                             }});
}

void UICampaignMissionButton::PurchaseSuccessful(int missionIndex, int hardCurrencyCost) {
    const std::string& id = GameData::GetInstance().GetLevel(missionIndex)->GetID();
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Patrol Mission Scan", "Hurry Patrol" + id, ECurrencyType::Hard,
                                                   hardCurrencyCost, {}),
        false);
    RechargePatrol(missionIndex);
}

void UICampaignMissionButton::RechargePatrol(int missionIndex) {
    if (GameDataPatrol* patrol = campaign_mission_button::PatrolAt(missionIndex)) patrol->RechargeInstantly();
}

void UICampaignMissionButton::BeginSpecialMission() {
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart([button = Ref(this)] {
        if (button) button->BeginSpecialMissionIntegrityOK();
    });
}

void UICampaignMissionButton::ActuallyEnterSpecialMission() { UIActions_Missions::EnterMission(); }

void UICampaignMissionButton::OfferRescan() {
    const int mission = m_missionIndex;
    const int cost = CoreValues::Get().Patrols.RechargeCost;
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_PatrolRescan>("UIDialog_PatrolRescan");
    if (!dialog) return;
    dialog->SetCurrency(ECurrencyType::Hard, cost);
    dialog->m_onPurchasePressed = [=] { Hurry(mission, cost); };
    dialog->m_onVideoAdWatched = [=] { FreeHurry(mission); };
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void UICampaignMissionButton::BeginSpecialMissionIntegrityOK() {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_SpecialMission>("UIDialog_SpecialMission");
    if (!dialog || !m_specialMissionDialogDefinition || !Level()) return;
    Event<> enter;
    enter.Listen(*this, ActuallyEnterSpecialMission);
    m_specialMissionDialogDefinition->SetOnButtonBEvent(std::move(enter));
    dialog->Offer(*Level()->GetChallenge(0), *m_specialMissionDialogDefinition);
}
