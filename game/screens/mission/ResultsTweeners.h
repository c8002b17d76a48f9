#pragma once

#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/mission/score/ScoreDataResults.h"

class Image;
class ParticleEmitter;
class SoundSource;
class TextLabel;
class UIRect;
class ZRUITweener;

// How the figures, medals and badges of a mission's results appear. A ZRTweenSequencer plays them one after another,
// while the mission stands still: their particles need unscaledTime.

// What a line and a total have in common: a value that swells about its size at rest, and the badges beside it.
class ScoreTweener : public ZRTweener {
public:
    static void Describe(Fields<ScoreTweener>& f);

    void InternalUpdate(float fTimeStep) override;
    void Play(bool bForward) override;
    void Skip() override;
    void Reset() override;

protected:
    Ref<TextLabel> m_ScoreValue;                    // may be none
    std::string m_audioID;                          // a line's as it begins, a total's once, as it lands
    std::vector<Ref<ZRTweener>> m_boosterTweeners;  // those that are shown play with it

    // Where the tweener's object stood at first, and its size, about which the value swells.
    bool m_bInitialized = false;
    Ref<UIRect> m_rectTransform;
    Vec2 m_vOriginalScoreValuePos{0}, m_vOriginalScoreStatPos{0};
    Vec3 m_vOriginalScoreValueScale{1}, m_vOriginalScoreStatScale{1};
};

// One line: a value that pops in, and a smaller figure beside it. Either text may be missing.
class ScoreLineTweener final : public ScoreTweener {
public:
    static void Describe(Fields<ScoreLineTweener>& f);

    void Init(const std::string& scoreValue, const std::string& scoreStat);

    void Play(bool bForward) override;

protected:
    void ApplyValue() override;

private:
    Ref<TextLabel> m_ScoreStat;
};

// A total that counts up to its value, rings, and may send ore to the currency bar.
class ScoreTotalTweener final : public ScoreTweener {
public:
    enum class EScoreFormat { PlainScore, XP, SoftCurr, ValourMedal };
    friend ENUM_NAMES(EScoreFormat, PlainScore, XP, SoftCurr, ValourMedal);

    static constexpr float k_halfCurrencyIconW = 20;  // canvas units
    static constexpr float k_startPitch = 0.6f;
    static constexpr float k_endPitch = 1.4f;

    static void Describe(Fields<ScoreTotalTweener>& f);

    void Init(int value);

    void InternalUpdate(float fTimeStep) override;
    void Play(bool bForward) override;
    void Skip() override;
    void Reset() override;
    void OnDisabled() override;

protected:
    void ApplyValue() override;

private:
    std::string FormatScore(int score) const;
    void SpewCurrency() const;
    void StopLoop();

    EScoreFormat m_ScoreFormat = EScoreFormat::PlainScore;
    bool m_currencySpew = false;
    std::string m_loopingTotalSound = "InGameUI_Popup_Total_Loop";  // while it counts

    int m_destValue = 0;
    Ref<SoundSource> m_audioSrcLoop;
    bool m_audioDone = false;
};

// A medal that fills, and rings when it is full.
class ResultsScreenMedal final : public Component {
public:
    static void Describe(Fields<ResultsScreenMedal>& f);

    void SetFillState(float fill, bool immediate);
    const std::string& AudioID() const { return m_audioID; }

private:
    Ref<Image> m_baseImage;
    Ref<Image> m_filledImage;  // of type Filled
    Ref<Image> m_skull;        // the emblem of a full one
    std::vector<Ref<ZRUITweener>> m_tweenOnFilled;
    std::vector<Ref<ParticleEmitter>> m_particles;
    std::string m_audioID;
};

// Fills a story mission's medals, one after another, as far as the score went.
class ResultsScreenMedalTweener final : public ZRTweener {
public:
    static void Describe(Fields<ResultsScreenMedalTweener>& f);

    void Init(float medalsWithFraction);

    void Play(bool bForward) override { ZRTweener::Play(bForward); }
    void Skip() override;

protected:
    void ApplyValue() override;

private:
    std::vector<Ref<ResultsScreenMedal>> m_medals;

    float m_targetMedals = 0;
};

// Reveals a patrol's rank or its medal. The text beside it changes halfway.
class ResultsScreenPatrolMedalTweener final : public ZRTweener {
public:
    static void Describe(Fields<ResultsScreenPatrolMedalTweener>& f);

    void Init(std::string textBefore, std::string textAfter, PatrolRank rank);

    void Play(bool bForward) override;

protected:
    void ApplyValue() override;

private:
    Ref<Image> m_image;
    Ref<TextLabel> m_text;
    std::vector<Ref<ParticleEmitter>> m_particles;

    std::string m_audioID;  // by rank
    std::string m_textAfter;
    std::string m_textBefore;
    PatrolRank m_patrolRank = PatrolRank::Rank1;
};

// The badge of a boost that has raised a figure.
class ResultsBoosterTweener final : public ZRTweener {
public:
    static void Describe(Fields<ResultsBoosterTweener>& f);

    void Init(bool active);

    void Play(bool bForward) override;  // nothing while its object is hidden

protected:
    void ApplyValue() override;

private:
    Ref<Image> m_image;
    std::vector<Ref<ParticleEmitter>> m_particles;
    std::string m_audioID;
};

// Keeps a badge just after the end of its text.
class ResultsBoosterAttachToText final : public Component {
public:
    static void Describe(Fields<ResultsBoosterAttachToText>& f);
    void OnLateFrame(float dt) override;

private:
    Ref<TextLabel> m_attachText;  // none: its parent's
};
