#pragma once

#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/mission/score/ScoreDataResults.h"

class Image;
class ParticleEmitter;
class SoundSource;
class TextLabel;
class ZRUITweener;

// How the figures, medals and badges of a mission's results appear. A ZRTweenSequencer plays them one after another,
// while the mission stands still: their particles need unscaledTime.

// One line: a value that pops in, and a smaller figure beside it. Either text may be missing.
class ScoreLineTweener final : public ZRTweener {
public:
    static void Describe(Fields<ScoreLineTweener>& f);

    void Init(const std::string& scoreValue, const std::string& scoreStat);

    void InternalUpdate(float fTimeStep) override;
    void Play(bool bForward) override;
    void Reset() override;

protected:
    void ApplyValue() override;

private:
    Ref<TextLabel> m_ScoreValue;
    Ref<TextLabel> m_ScoreStat;
    std::string m_audioID;
    std::vector<Ref<ZRTweener>> m_boosterTweeners;  // those that are shown play with the line

    bool m_bInitialized = false;
    Vec3 m_vOriginalScoreValueScale{1};
};

// A total that counts up to its value, rings, and may send ore to the currency bar.
class ScoreTotalTweener final : public ZRTweener {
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

    Ref<TextLabel> m_ScoreValue;
    EScoreFormat m_ScoreFormat = EScoreFormat::PlainScore;
    std::string m_audioID;  // once, as the total lands
    bool m_currencySpew = false;
    std::vector<Ref<ZRTweener>> m_boosterTweeners;
    std::string m_loopingTotalSound = "InGameUI_Popup_Total_Loop";  // while it counts

    bool m_bInitialized = false;
    Vec3 m_vOriginalScoreValueScale{1};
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
