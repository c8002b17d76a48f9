#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class CanvasGroup;
class Image;
class Material;
class TextLabel;
class UIRect;
class ZRAutocroppedImage;
class ZRTweenRotation;
struct ChapterArtResource;

// The furniture of one page of the campaign map: the chapter's title and picture, and the gate before a closed one.
// That is either locked, with the stars and medals that are still needed, or further away. The last page is the
// patrols'.
class UICampaignChapterPanel final : public Component {
public:
    enum class State { Unavailable, Locked, Unlocked };

    static void Describe(Fields<UICampaignChapterPanel>& f);

    void SetUp(int chapterIndex, bool patrol);
    void Refresh();
    void RefreshState();
    bool IsUnlocked() const { return m_state == State::Unlocked; }

    void SetupImagery(const ChapterArtResource* art);
    void UnloadImagery();
    void SetupChapterUnlockedBanner(bool enabled, const ChapterArtResource* art);

    bool IsWaitingToPlayOrPlayingChapterUnlockAnim() const { return m_needToPlayUnlockAnim || m_playingUnlockAnim; }
    void SetAllowChapterUnlockAnim(bool allow) { m_UnlockAnimAllowed = allow; }

    std::string GetChapterNameStringID() const;
    std::string GetChapterTitleStringID() const;
    std::string GetChapteDescStringID() const;

    int CampaignStarsOwned() const;
    int TotalStarsNeeded() const;
    int CampaignStarDeficit() const { return TotalStarsNeeded() - CampaignStarsOwned(); }  // below 0: more than enough
    int PatrolMedalsOwned() const;
    int TotalMedalsNeeded() const;
    int PatrolMedalDeficit() const { return TotalMedalsNeeded() - PatrolMedalsOwned(); }
    int GoldToUnlockChapter() const;

    void OnPressedSkipButton();  // opens the chapter for gold
    static void OnPressedPatrols();
    static void OnPressedCampaign();

private:
    // What the gate says now, so that its texts are only put together when that changes.
    struct Shown {
        bool operator==(const Shown&) const = default;

        State state = State::Unlocked;
        int starDeficit = 0, medalDeficit = 0, gold = 0;
        int unlockedChapters = 0;
    };
    struct Meter {
        int owned = -1, needed = -1;
        bool operator==(const Meter&) const = default;
    };
    struct MeterParts;

    std::string GetChapterIDString() const;
    int NumLevels() const;
    void ShowLockedGate(const Shown& shown);
    void ShowUnavailableGate(const Shown& shown);
    void RefreshMeters();
    void ShowMeter(const MeterParts& parts, bool visible, Meter now, Meter& shown);
    void RefreshUnlockAnim();
    void LoadKeyArt(const ChapterArtResource* art);
    void PurchaseSuccessful();

    Ref<SceneObject> m_lockedDisplay;  // the gate; it has a CanvasGroup
    Ref<TextLabel> m_stars, m_patrols;
    Ref<UIRect> m_titlesContainer;
    Ref<TextLabel> m_chapterNameText, m_chapterTitleText, m_chapterDescriptionText;
    Ref<TextLabel> m_unlockInstructionsText, m_unlockNowButtonText;
    Ref<ZRAutocroppedImage> m_chapterLockedKeyArt;
    Ref<ZRAutocroppedImage> m_chapterUnlockedBanner;  // it has a ZRTweenAlpha
    Ref<SceneObject> m_lockedStuff;                   // while the chapter is unavailable
    Ref<SceneObject> m_almostUnlockedStuff;           // while it is locked
    Ref<SceneObject> m_campaignStarsElements, m_patrolMedalElements, m_andObject;
    std::shared_ptr<Material> m_scanlineShader;  // for the picture of a chapter that is far away
    Ref<Image> m_campaignStarMeter, m_patrolStarMeter;
    std::vector<Ref<SceneObject>> m_campaignMedalMeterObjects, m_patrolMedalMeterObjects;
    Ref<TextLabel> m_campaignMedalCounterText, m_patrolMedalCounterText;
    Ref<ZRTweenRotation> m_campaignMedalCogRotTweener, m_patrolMedalCogRotTweener;
    Ref<SceneObject> m_campaignMedalCompletedSheen, m_patrolMedalCompletedSheen;

    Ref<CanvasGroup> m_lockedCanvasGroup;
    int m_chapterIndex = 0;  // 0 for the patrols
    bool m_patrol = false;
    State m_state = State::Unavailable;
    Shown m_shown;
    Meter m_shownStars, m_shownMedals;

    bool m_UnlockAnimAllowed = false;  // the map has settled on this page
    bool m_needToPlayUnlockAnim = false;
    bool m_playingUnlockAnim = false;
    bool m_gateUnlockAudioPlayed = false;
    float m_unlockAnimTimer = 0;  // seconds
};
