#include "game/screens/mission/map/UICampaignChapterPanel.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/shell/widgets/UIChapterArt.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"

namespace campaign_chapter_panel {

constexpr std::string_view CHAPTER_NAME_FORMAT = "STR_CHAPTER_{0}";
constexpr std::string_view CHAPTER_TITLE_FORMAT = "STR_CHAPTER_TITLE_{0}";
constexpr std::string_view CHAPTER_DESC_FORMAT = "STR_CHAPTER{0}_SUMMARY";
constexpr std::string_view YELLOW_COLOURED_NUMBER = "<#ffd820>{0}<#ffffff>";
constexpr std::string_view UNLOCK_NOW_STRID = "STR_UNLOCK_NOW_FOR_X";
constexpr std::string_view kUnlockAnimName = "ChapterUnlock";
constexpr std::string_view kGateUnlockAudioID = "FrontEnd_ChapterGate_Unlock";
constexpr float MAX_CHAPTER_FADE = 0.77f;
constexpr float CHAPTERS_TO_FULL_FADE = 4;
constexpr float m_unlockAnimTime = 3.5f;       // seconds
constexpr float kGateUnlockAudioTime = 0.35f;  // seconds into the animation
constexpr Vec2 s_titlesOrigAnchoredPos{0, -64};
constexpr Vec2 kTitlesLowered{0, -64};  // over a gate

void MoveTo(UIRect* rect, Vec2 position) {
    if (rect && rect->AnchoredPosition() != position) rect->SetAnchoredPosition(position);
}

GameDataChapter* ChapterAt(int index) {
    const GameData& data = GameData::GetInstance();
    return index >= 0 && index < data.GetNumChapters() ? &data.GetChapter(index) : nullptr;
}

std::string WithNumber(std::string_view format, int number) {
    std::string text(format);
    if (const size_t place = text.find("{0}"); place != std::string::npos)
        text.replace(place, 3, YELLOW_COLOURED_NUMBER);
    return Culture::Format(text, number);
}

}  // namespace campaign_chapter_panel

struct UICampaignChapterPanel::MeterParts {
    const std::vector<Ref<SceneObject>>& objects;
    Image* fill;
    TextLabel* counter;
    SceneObject* sheen;
    ZRTweenRotation* cog;
};

void UICampaignChapterPanel::Describe(Fields<UICampaignChapterPanel>& f) {
    f.Base<Component>();
    FIELD(m_lockedDisplay).Required();
    FIELD(m_stars);
    FIELD(m_patrols);
    FIELD(m_titlesContainer);
    FIELD(m_chapterNameText);
    FIELD(m_chapterTitleText);
    FIELD(m_chapterDescriptionText);
    FIELD(m_unlockInstructionsText);
    FIELD(m_unlockNowButtonText);
    FIELD(m_chapterLockedKeyArt).Required();
    FIELD(m_chapterUnlockedBanner).Required();
    FIELD(m_lockedStuff);
    FIELD(m_almostUnlockedStuff);
    FIELD(m_campaignStarsElements);
    FIELD(m_patrolMedalElements);
    FIELD(m_andObject);
    FIELD(m_scanlineShader);
    FIELD(m_campaignStarMeter);
    FIELD(m_patrolStarMeter);
    FIELD(m_campaignMedalMeterObjects);
    FIELD(m_patrolMedalMeterObjects);
    FIELD(m_campaignMedalCounterText);
    FIELD(m_patrolMedalCounterText);
    FIELD(m_campaignMedalCogRotTweener);
    FIELD(m_patrolMedalCogRotTweener);
    FIELD(m_campaignMedalCompletedSheen);
    FIELD(m_patrolMedalCompletedSheen);
    OPERATION(OnPressedSkipButton);
    OPERATION(OnPressedPatrols);
    OPERATION(OnPressedCampaign);
}

// The chapter

std::string UICampaignChapterPanel::GetChapterIDString() const {
    return m_patrol ? "PATROL" : std::to_string(m_chapterIndex);
}
std::string UICampaignChapterPanel::GetChapterNameStringID() const {
    return Culture::Format(campaign_chapter_panel::CHAPTER_NAME_FORMAT, GetChapterIDString());
}
std::string UICampaignChapterPanel::GetChapterTitleStringID() const {
    return Culture::Format(campaign_chapter_panel::CHAPTER_TITLE_FORMAT, GetChapterIDString());
}
std::string UICampaignChapterPanel::GetChapteDescStringID() const {
    return Culture::Format(campaign_chapter_panel::CHAPTER_DESC_FORMAT, GetChapterIDString());
}

int UICampaignChapterPanel::CampaignStarsOwned() const { return GameDataUnlocking::GetCurrentTotalStars(); }
int UICampaignChapterPanel::TotalStarsNeeded() const {
    return GameDataUnlocking::GetStarsRequiredForChapter(m_chapterIndex);
}
int UICampaignChapterPanel::PatrolMedalsOwned() const {
    return GameData::GetInstance().GetPlayerData().GetNumPatrolMedals();
}
int UICampaignChapterPanel::TotalMedalsNeeded() const {
    return GameDataUnlocking::GetPatrolMedalsRequiredForChapter(m_chapterIndex);
}
int UICampaignChapterPanel::GoldToUnlockChapter() const {
    return GameDataUnlocking::GetCurrencyRequiredForChapter(m_chapterIndex);
}

int UICampaignChapterPanel::NumLevels() const {
    const GameDataChapter* chapter = campaign_chapter_panel::ChapterAt(m_chapterIndex);
    return chapter ? chapter->GetNumLevels() : 0;
}

void UICampaignChapterPanel::SetUp(int chapterIndex, bool patrol) {
    using namespace campaign_chapter_panel;
    m_chapterIndex = chapterIndex;
    m_patrol = patrol;
    SceneUtil::SetText(m_chapterNameText, GameText::Get(GetChapterNameStringID()));
    SceneUtil::SetText(m_chapterTitleText,
                       GameText::Get(NumLevels() > 0 ? GetChapterTitleStringID() : "STR_COMING_SOON"));
    SceneUtil::SetText(m_chapterDescriptionText, patrol ? "" : GameText::Get(GetChapteDescStringID()));
    m_lockedCanvasGroup = m_lockedDisplay->Get<CanvasGroup>();
    m_shown = {};  // the texts may be in another language by now
    m_shownStars = m_shownMedals = {};
    Refresh();
}

void UICampaignChapterPanel::RefreshState() {
    using enum State;
    if (m_patrol) {
        m_state = GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Patrols) ? Unlocked : Unavailable;
    } else if (GameDataUnlocking::GetChapterUnlocked(m_chapterIndex)) {
        m_state = Unlocked;
    } else {
        m_state = GameDataUnlocking::GetAllChapterLevelsCompleted(m_chapterIndex - 1, 0) ? Locked : Unavailable;
    }
}

void UICampaignChapterPanel::Refresh() {
    using namespace campaign_chapter_panel;
    RefreshState();
    MoveTo(m_titlesContainer, IsUnlocked() ? s_titlesOrigAnchoredPos : s_titlesOrigAnchoredPos + kTitlesLowered);
    Shown now{.state = m_state};
    if (!IsUnlocked())
        now = {m_state, CampaignStarDeficit(), PatrolMedalDeficit(), GoldToUnlockChapter(),
               UIScreen_CampaignMap::NumberOfUnlockedChapters()};
    if (now != m_shown) {
        m_shown = now;
        switch (m_state) {
        case State::Unavailable: ShowUnavailableGate(now); break;
        case State::Locked: ShowLockedGate(now); break;
        case State::Unlocked: break;
        }
    }
    RefreshMeters();
    RefreshUnlockAnim();
}

// The gate

void UICampaignChapterPanel::ShowLockedGate(const Shown& shown) {
    using namespace campaign_chapter_panel;
    m_lockedDisplay->SetActive(true);
    SceneUtil::SetActive(m_lockedStuff, false);
    SceneUtil::SetActive(m_almostUnlockedStuff, NumLevels() > 0);
    if (NumLevels() == 0) return;

    SceneUtil::SetActive(m_campaignStarsElements, shown.starDeficit > 0);
    SceneUtil::SetActive(m_patrolMedalElements, shown.medalDeficit > 0);
    SceneUtil::SetActive(m_andObject, shown.starDeficit > 0 && shown.medalDeficit > 0);
    SceneUtil::SetText(m_unlockNowButtonText, GameText::Format(UNLOCK_NOW_STRID, shown.gold));
    if (m_lockedCanvasGroup) m_lockedCanvasGroup->SetAlpha(1);
    const std::string& more = GameText::Get("STR_X_MORE_MEDALS");
    SceneUtil::SetText(m_stars, WithNumber(more, shown.starDeficit));
    SceneUtil::SetText(m_patrols, WithNumber(more, shown.medalDeficit));
}

void UICampaignChapterPanel::ShowUnavailableGate(const Shown& shown) {
    using namespace campaign_chapter_panel;
    m_lockedDisplay->SetActive(true);
    SceneUtil::SetActive(m_lockedStuff, m_patrol || NumLevels() > 0);
    SceneUtil::SetActive(m_almostUnlockedStuff, false);
    const float fade =
        Math::Clamp01(static_cast<float>(m_chapterIndex - shown.unlockedChapters) / CHAPTERS_TO_FULL_FADE);
    if (m_lockedCanvasGroup) m_lockedCanvasGroup->SetAlpha(1 - MAX_CHAPTER_FADE * fade);
    m_chapterLockedKeyArt->SetMaterial(fade > 0 ? m_scanlineShader : nullptr);

    if (!m_patrol)
        return SceneUtil::SetText(m_unlockInstructionsText,
                                  GameText::Format("STR_COMPLETE_CHAPTER_X", m_chapterIndex - 1));
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* opensPatrols = data.GetLevel(data.GetFeatureUnlockAt(FeatureAccess::Patrols));
    SceneUtil::SetText(m_unlockInstructionsText,
                       GameText::Format("STR_UNLOCK_MISSION_X", opensPatrols ? opensPatrols->GetMissionTitle() : ""));
}

void UICampaignChapterPanel::RefreshMeters() {
    const int lastChapter = GameData::GetInstance().GetNumChapters() - 1;
    const int furthest = Math::Clamp(GameDataUnlocking::GetChapterIndexFurthestUnlocked() + 1, 0, lastChapter);
    const bool visible = !m_patrol && m_chapterIndex <= furthest;
    const Meter stars{CampaignStarsOwned(), TotalStarsNeeded()};
    const Meter medals{PatrolMedalsOwned(), TotalMedalsNeeded()};
    ShowMeter({m_campaignMedalMeterObjects, m_campaignStarMeter, m_campaignMedalCounterText,
               m_campaignMedalCompletedSheen, m_campaignMedalCogRotTweener},
              visible, stars, m_shownStars);
    ShowMeter({m_patrolMedalMeterObjects, m_patrolStarMeter, m_patrolMedalCounterText, m_patrolMedalCompletedSheen,
               m_patrolMedalCogRotTweener},
              visible && medals.needed > 0, medals, m_shownMedals);
}

void UICampaignChapterPanel::ShowMeter(const MeterParts& parts, bool visible, Meter now, Meter& shown) {
    SceneUtil::SetActive(parts.objects, visible);
    if (!visible || now == shown) return;
    shown = now;
    const bool isFull = now.owned >= now.needed;
    if (parts.fill)
        parts.fill->SetFillAmount(isFull ? 1 : static_cast<float>(now.owned) / static_cast<float>(now.needed));
    SceneUtil::SetText(parts.counter, fmt::format("{} / {}", Math::Clamp(now.owned, 0, now.needed), now.needed));
    SceneUtil::SetActive(parts.sheen, isFull);
    if (parts.cog) parts.cog->SetEnabled(!isFull);
}

// The chapter opens

void UICampaignChapterPanel::RefreshUnlockAnim() {
    using namespace campaign_chapter_panel;
    GameDataChapter* chapter = ChapterAt(m_chapterIndex);
    if (m_needToPlayUnlockAnim && m_UnlockAnimAllowed) {
        m_needToPlayUnlockAnim = m_UnlockAnimAllowed = false;
        m_playingUnlockAnim = true;
        m_gateUnlockAudioPlayed = false;
        m_unlockAnimTimer = 0;
        if (ClipPlayer* player = Object().Get<ClipPlayer>()) player->Restart(kUnlockAnimName);
        if (chapter) chapter->SetNeedToPlayUnlockAnim(false);
        GameData::GetInstance().RequestSaveGame();
    }
    if (!m_playingUnlockAnim) return;

    m_unlockAnimTimer += RealTime::deltaTime();
    if (m_unlockAnimTimer >= kGateUnlockAudioTime && !std::exchange(m_gateUnlockAudioPlayed, true))
        ZRAudio::Play2D(kGateUnlockAudioID);
    if (m_unlockAnimTimer < m_unlockAnimTime) return;
    m_playingUnlockAnim = false;
    if (chapter) chapter->SetNeedToPlayUnlockAnim(false);
    // A pad's selection had nothing but the bar to begin on, and now there is a mission.
    if (UIScreen_CampaignMap* map = UIScreen_CampaignMap::GetInstance()) KeyNavigation::Forget(map->Object());
    SetupImagery(UIChapterArt::GetInstance().GetChapterArtResource_ForCampaign(m_chapterIndex));
}

// The pictures

void UICampaignChapterPanel::LoadKeyArt(const ChapterArtResource* art) {
    if (art && !m_chapterLockedKeyArt->texture())
        m_chapterLockedKeyArt->LoadAndAssignResource(art->ResourceName, art->AtlasMode,
                                                     art->ImageAlignV_CampaignMapFull);
}

void UICampaignChapterPanel::SetupImagery(const ChapterArtResource* art) {
    const GameDataChapter* chapter = campaign_chapter_panel::ChapterAt(m_chapterIndex);
    const bool isOpening = chapter && chapter->GetNeedToPlayUnlockAnim();
    if (!IsUnlocked()) {
        LoadKeyArt(art);
        return SetupChapterUnlockedBanner(false, art);
    }
    if (isOpening || m_playingUnlockAnim) {
        SceneUtil::SetActive(m_almostUnlockedStuff, false);
        LoadKeyArt(art);
        if (!m_playingUnlockAnim) m_needToPlayUnlockAnim = true;
    } else {
        m_lockedDisplay->SetActive(false);
    }
    SetupChapterUnlockedBanner(true, art);
}

void UICampaignChapterPanel::SetupChapterUnlockedBanner(bool enabled, const ChapterArtResource* art) {
    SceneObject& banner = m_chapterUnlockedBanner->Object();
    if (!enabled) {
        if (m_chapterUnlockedBanner->texture()) m_chapterUnlockedBanner->RemoveTexture(true);
        return banner.SetActive(false);
    }
    if (art && !m_chapterUnlockedBanner->texture())
        m_chapterUnlockedBanner->LoadAndAssignResource(art->ResourceName, art->AtlasMode,
                                                       art->ImageAlignV_CampaignMapBanner);
    if (banner.IsActive()) return;
    banner.SetActive(true);
    if (ZRTweenAlpha* fade = banner.Get<ZRTweenAlpha>()) fade->Play(true);
}

void UICampaignChapterPanel::UnloadImagery() {
    for (ZRAutocroppedImage* image : {m_chapterUnlockedBanner.Get(), m_chapterLockedKeyArt.Get()})
        if (image->texture()) image->RemoveTexture(true);
}

// The buttons

void UICampaignChapterPanel::OnPressedSkipButton() {
    const std::string& name = GameText::Get("STR_CHAPTER_" + std::to_string(m_chapterIndex));
    const std::string question = GameText::Format("STR_UNLOCKITEMFORCURRENCY", name, "{0}");
    UIActions::SpendCurrency(
        question, true, GoldToUnlockChapter(), 0, 0,
        [panel = Ref(this)] {
            if (panel) panel->PurchaseSuccessful();
        },
        {}, /*isAlreadyLocalised*/ true);
}

void UICampaignChapterPanel::PurchaseSuccessful() {
    const int price = GoldToUnlockChapter();
    GameDataUnlocking::UnlockChapter(m_chapterIndex);
    GameDataUnlocking::UpdateChapterAndLevelUnlocking();  // further tasks and wargear open with its first mission
    Refresh();
    UIScreen_CampaignMap::ForceUpdateDisplay();

    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    for (int missing = PatrolMedalDeficit(); missing > 0; --missing) player.IncPatrolMedals();
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->RefreshMedals();
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction("Unlock Chapter Gate", fmt::format("Chapter {}", m_chapterIndex),
                                                   ECurrencyType::Hard, price, {}),
        false);
    GameData::GetInstance().RequestSaveGame();
}

void UICampaignChapterPanel::OnPressedPatrols() {
    if (UIScreen_CampaignMap* map = UIScreen_CampaignMap::GetInstance()) map->TogglePatrols();
}

void UICampaignChapterPanel::OnPressedCampaign() {
    const GameData& data = GameData::GetInstance();
    int mission = data.SuggestMissionWithUnplayedObjective();
    if (mission < 0) mission = data.SuggestMission(/*includePatrols*/ false, /*includeChapters*/ true);
    if (mission >= 0) return UIScreen_CampaignMap::GoToMissionDetails(mission);
    if (UIScreen_CampaignMap* map = UIScreen_CampaignMap::GetInstance()) map->GoToPrevChapter();
}
