/*
 * Turns each tweener's m_fValue, which runs from 0 to 1, into alpha, scale, text, fill and sound
 * in ApplyValue. Play starts a tween together with its sounds and particles, Skip ends it early
 * and Reset takes it back; the score tweeners pass all three on to their badges. Init supplies the
 * figures and belongs before Play, since some types also clear there what the last run left
 * behind. The list helpers at the top pass over null entries, so a list may have gaps.
 */
#include "game/screens/mission/ResultsTweeners.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundSource.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/text/GameText.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/ui/screens/ZRUITweeners.h"

namespace results_tweeners {

using Tweeners = std::vector<Ref<ZRTweener>>;

void PlaySound(const std::string& audioID) {
    if (!audioID.empty()) ZRAudio::Play2D(audioID);
}

void PlayShown(const Tweeners& tweeners) {
    for (ZRTweener* tweener : tweeners)
        if (tweener && tweener->Object().IsActive()) tweener->Play(true);
}

void ResetAll(const Tweeners& tweeners) {
    for (ZRTweener* tweener : tweeners)
        if (tweener) tweener->Reset();
}

void SkipAll(const Tweeners& tweeners) {
    for (ZRTweener* tweener : tweeners)
        if (tweener) tweener->Skip();
}

void PlayAll(const std::vector<Ref<ParticleEmitter>>& particles) {
    for (ParticleEmitter* emitter : particles)
        if (emitter) emitter->Play();
}

// It fades in, and is largest halfway.
void Reveal(Image* image, float value) {
    constexpr float kSwell = 0.3f;
    if (!image) return;
    image->SetAlpha(ZRMath::EaseIn(value));
    // The scale is set outright, not multiplied by a stored one, so the image's object has to rest
    // at scale 1. It reaches 1.3 at value 0.5.
    image->Object().SetLocalScale(Vec3(1 + kSwell * std::sin(value * Math::kPi)));
}

}  // namespace results_tweeners

// Lines and totals

void ScoreTweener::Describe(Fields<ScoreTweener>& f) {
    f.Base<ZRTweener>();
    FIELD(m_ScoreValue);
    FIELD(m_audioID);
    FIELD(m_boosterTweeners);
}

void ScoreTweener::InternalUpdate(float fTimeStep) {
    // std::exchange hands back the old flag, so place and size are taken on the first update only.
    // This comes before the base moves the value, because ApplyValue multiplies the stored size,
    // which is just 1 until then.
    if (!std::exchange(m_bInitialized, true)) {
        m_rectTransform = &UIRect::Of(Object());
        m_vOriginalScoreValuePos = m_vOriginalScoreStatPos = m_rectTransform->AnchoredPosition();
        m_vOriginalScoreValueScale = m_vOriginalScoreStatScale = Object().LocalScale();
    }
    ZRTweener::InternalUpdate(fTimeStep);
}

void ScoreTweener::Play(bool bForward) {
    results_tweeners::PlayShown(m_boosterTweeners);
    ZRTweener::Play(bForward);
}

void ScoreTweener::Skip() {
    results_tweeners::SkipAll(m_boosterTweeners);
    ZRTweener::Skip();
}

void ScoreTweener::Reset() {
    results_tweeners::ResetAll(m_boosterTweeners);
    ZRTweener::Reset();
}

// Lines

void ScoreLineTweener::Describe(Fields<ScoreLineTweener>& f) {
    f.Base<ScoreTweener>();
    FIELD(m_ScoreStat);
}

void ScoreLineTweener::Init(const std::string& scoreValue, const std::string& scoreStat) {
    if (m_ScoreValue) m_ScoreValue->SetText(scoreValue);
    if (m_ScoreStat) m_ScoreStat->SetText(scoreStat);
}

void ScoreLineTweener::Play(bool bForward) {
    results_tweeners::PlaySound(m_audioID);
    ScoreTweener::Play(bForward);
}

void ScoreLineTweener::ApplyValue() {
    constexpr float kFadePace = 2.5f;
    constexpr float kSwell = 0.5f;
    if (m_ScoreValue) {
        // Opaque from value 0.4 on, since 2.5 * 0.4 = 1, while the size peaks at 1.5 times its
        // rest at 0.5.
        m_ScoreValue->SetAlpha(Math::Clamp01(kFadePace * m_fValue));
        m_ScoreValue->Object().SetLocalScale(m_vOriginalScoreValueScale *
                                             (1 + kSwell * std::sin(m_fValue * Math::kPi)));
    }
    if (m_ScoreStat) m_ScoreStat->SetAlpha(m_fValue);
}

// Totals

void ScoreTotalTweener::Describe(Fields<ScoreTotalTweener>& f) {
    f.Base<ScoreTweener>();
    FIELD(m_ScoreFormat);
    FIELD(m_currencySpew);
    FIELD(m_loopingTotalSound);
}

void ScoreTotalTweener::Init(int value) {
    m_destValue = value;
    // Cleared here and nowhere else, so a total that is to ring again needs another Init, not just
    // Reset and Play.
    m_audioDone = false;
    if (m_ScoreValue) m_ScoreValue->SetText("");
}

void ScoreTotalTweener::InternalUpdate(float fTimeStep) {
    // Taken before the base moves the value, so that the currency flies in the one update that
    // carries it from below 1 to the end.
    const float before = m_fValue;
    ScoreTweener::InternalUpdate(fTimeStep);
    if (m_currencySpew && before < 1 && m_fValue >= 1) SpewCurrency();
    if (!IsTweening()) StopLoop();  // a long frame may have passed over the moment at which it lands
}

void ScoreTotalTweener::Play(bool bForward) {
    // A second Play would otherwise overwrite m_audioSrcLoop and lose hold of a loop that still
    // runs.
    StopLoop();
    m_audioSrcLoop = ZRAudio::Play(m_loopingTotalSound, Object().Position(), 1, true, &Object());
    if (m_audioSrcLoop) m_audioSrcLoop->pitch = k_startPitch;
    ScoreTweener::Play(bForward);
}

void ScoreTotalTweener::Skip() {
    StopLoop();
    // Set before the base's Skip, because ApplyValue at value 1 counts as a landing and would
    // ring.
    m_audioDone = true;  // it lands without a sound
    ScoreTweener::Skip();
}

void ScoreTotalTweener::Reset() {
    ScoreTweener::Reset();
    StopLoop();
}

void ScoreTotalTweener::OnDisabled() { StopLoop(); }

void ScoreTotalTweener::StopLoop() {
    if (m_audioSrcLoop) ZRAudio::StopLoopingSound(m_audioSrcLoop.Get());
    m_audioSrcLoop = nullptr;
}

void ScoreTotalTweener::ApplyValue() {
    constexpr float kCounted = 0.75f;  // the rest is for the landing
    constexpr float kFadePace = 5;
    constexpr float kSwell = 0.65f;
    if (!m_ScoreValue) return;
    // The first three quarters count, the last quarter lands. For a total of 1000, value 0.375
    // gives counted 0.5, which shows 500 at pitch 1.0; value 0.875 gives landing 0.5, which shows
    // 1000 at 1.65 times its size.
    const float counted = Math::Clamp01(m_fValue / kCounted);
    const float landing = Math::Clamp01((m_fValue - kCounted) / (1 - kCounted));
    // In double, as a float cannot hold every whole number above 16,777,216 and the final figure
    // must be exact.
    m_ScoreValue->SetText(FormatScore(static_cast<int>(std::lround(counted * static_cast<double>(m_destValue)))));
    m_ScoreValue->SetAlpha(Math::Clamp01(kFadePace * m_fValue));
    if (m_audioSrcLoop) m_audioSrcLoop->pitch = Math::Lerp(k_startPitch, k_endPitch, counted);

    const float sizeBefore = glm::length(m_ScoreValue->Object().LocalScale());
    const Vec3 scale = m_vOriginalScoreValueScale * (1 + kSwell * std::sin(landing * Math::kPi));
    m_ScoreValue->Object().SetLocalScale(scale);
    // It lands on the first frame that is smaller than the one before, just past the peak of the
    // swell. While it counts, the size stays at rest and nothing shrinks; value 1 catches a frame
    // so long that it jumped the peak.
    const bool lands = m_fValue >= 1 || (m_fValue > 0 && glm::length(scale) < sizeBefore);
    if (m_audioID.empty() || m_audioDone || !lands) return;
    m_audioDone = true;
    StopLoop();
    ZRAudio::Play2D(m_audioID);
}

std::string ScoreTotalTweener::FormatScore(int score) const {
    switch (m_ScoreFormat) {
    case EScoreFormat::PlainScore: break;
    case EScoreFormat::XP: return GameText::Format("STR_XPVALUE", score);
    case EScoreFormat::SoftCurr: return GameText::GetCurrencyString(ECurrencyType::Soft, score);
    case EScoreFormat::ValourMedal: return GameText::GetCurrencyString(ECurrencyType::ValourMedal, score);
    }
    return Culture::Format("{0:n0}", score);
}

// From the icon in front of the amount, whose text ends at its object's place.
void ScoreTotalTweener::SpewCurrency() const {
    UICurrencySpew* spew = UICurrencySpew::GetInstance();
    if (!spew || !m_ScoreValue || m_destValue <= 0) return;
    const Vec3 icon(k_halfCurrencyIconW - m_ScoreValue->TextBounds().width, 0, 0);
    spew->Spew(ECurrencyType::Soft, m_ScoreValue->Object(), icon, false, UICurrencySpew::DEFAULT_SPEW_NUMBER);
}

// Medals

void ResultsScreenMedal::Describe(Fields<ResultsScreenMedal>& f) {
    f.Base<Component>();
    FIELD(m_baseImage);
    FIELD(m_filledImage).Required();
    FIELD(m_skull).Required();
    FIELD(m_tweenOnFilled);
    FIELD(m_particles);
    FIELD(m_audioID);
}

void ResultsScreenMedal::SetFillState(float fill, bool immediate) {
    constexpr float kEmptiest = 0.06f;  // so that a little of it always shows, and a little is always missing
    constexpr float kFullest = 0.94f;
    const bool full = fill >= 1;
    m_filledImage->SetEnabled(fill > 0);
    // A fill of 0.1 shows as 0.06 + 0.1 * 0.88 = 0.148, and 0.99 as about 0.931.
    m_filledImage->SetFillAmount(full ? 1 : Math::Lerp(kEmptiest, kFullest, fill));
    // The skull doubles as the memory of having been full: ApplyValue keeps calling with fill 1,
    // and only the call that switches the skull on may ring. A fill below 1 hides it and arms the
    // medal again.
    const bool wasFull = m_skull->Object().IsActive();
    m_skull->Object().SetActive(full);
    if (!full || wasFull) return;

    for (ZRUITweener* tweener : m_tweenOnFilled) {
        if (!tweener) continue;
        tweener->Reset();
        tweener->Play(true);
        if (immediate) tweener->Skip();
    }
    if (immediate) return;
    results_tweeners::PlaySound(m_audioID);
    results_tweeners::PlayAll(m_particles);
}

void ResultsScreenMedalTweener::Describe(Fields<ResultsScreenMedalTweener>& f) {
    f.Base<ZRTweener>();
    FIELD(m_medals).Required();
}

void ResultsScreenMedalTweener::Init(float medalsWithFraction) {
    m_targetMedals = medalsWithFraction;
    for (ResultsScreenMedal* medal : m_medals) medal->SetFillState(0, true);
}

void ResultsScreenMedalTweener::Skip() {
    // The base's Skip is not called: the medals are filled with immediate set, so several full
    // ones do not ring at once, and a single sound is played below.
    m_fValue = 1;
    m_fRate = 0;
    SetEnabled(false);
    for (size_t i = 0; i < m_medals.size(); ++i)
        m_medals[i]->SetFillState(Math::Clamp01(m_targetMedals - static_cast<float>(i)), true);
    // The last full medal: 2.4 gives floor 2, less 1, so index 1. The max keeps a negative number
    // out of the unsigned cast, and the check below covers an empty list or a target past its end.
    const size_t last = static_cast<size_t>(std::max(0.f, std::floor(m_targetMedals) - 1));
    if (last < m_medals.size()) results_tweeners::PlaySound(m_medals[last]->AudioID());
}

void ResultsScreenMedalTweener::ApplyValue() {
    constexpr float kAlmostFull = 0.9f;  // one that was missed by a hair does not look full
    const float reached = Math::SmoothStep(0, m_targetMedals, m_fValue);
    // Medals fill in turn: with a target of 2.5 and 1.3 reached, they stand at 1, 0.3 and 0, and
    // the third will stop at 0.5.
    for (size_t i = 0; i < m_medals.size(); ++i) {
        const float place = static_cast<float>(i);
        const float target = Math::Clamp01(m_targetMedals - place);
        // A target of 0.95 ends at 0.95 * 0.9 = 0.855; a target of exactly 1 keeps factor 1, or
        // that medal would never count as full.
        const float factor = target > kAlmostFull && target < 1 ? kAlmostFull : 1;
        m_medals[i]->SetFillState(Math::Clamp01(reached - place) * factor, false);
    }
}

void ResultsScreenPatrolMedalTweener::Describe(Fields<ResultsScreenPatrolMedalTweener>& f) {
    f.Base<ZRTweener>();
    FIELD(m_image);
    FIELD(m_text);
    FIELD(m_particles);
}

void ResultsScreenPatrolMedalTweener::Init(std::string textBefore, std::string textAfter, PatrolRank rank) {
    m_textBefore = std::move(textBefore);
    m_textAfter = std::move(textAfter);
    m_patrolRank = rank;
    if (m_text) m_text->SetText(m_textBefore);
}

void ResultsScreenPatrolMedalTweener::Play(bool bForward) {
    ZRTweener::Play(bForward);
    switch (m_patrolRank) {
    case PatrolRank::Rank1:
    case PatrolRank::Rank2: m_audioID = "InGameUI_Medal_1"; break;
    case PatrolRank::Rank3:
    case PatrolRank::Rank4: m_audioID = "InGameUI_Medal_2"; break;
    case PatrolRank::Rank5: m_audioID = "InGameUI_Medal_3"; break;
    }
    results_tweeners::PlaySound(m_audioID);
    results_tweeners::PlayAll(m_particles);
}

void ResultsScreenPatrolMedalTweener::ApplyValue() {
    results_tweeners::Reveal(m_image, m_fValue);
    if (!m_text) return;
    m_text->SetText(m_fValue < 0.5f ? m_textBefore : m_textAfter);
    // Alpha is 0 at value 0.5, just where the wording changes, so the switch is not seen; at 0.25
    // the old text is at half strength.
    m_text->SetAlpha(std::abs(m_fValue - 0.5f) * 2);
}

// Boosts

void ResultsBoosterTweener::Describe(Fields<ResultsBoosterTweener>& f) {
    f.Base<ZRTweener>();
    FIELD(m_image);
    FIELD(m_particles);
    FIELD(m_audioID);
}

void ResultsBoosterTweener::Init(bool active) {
    Object().SetActive(active);
    Reset();
}

void ResultsBoosterTweener::Play(bool bForward) {
    if (!Object().IsActive()) return;
    ZRTweener::Play(bForward);
    results_tweeners::PlaySound(m_audioID);
    results_tweeners::PlayAll(m_particles);
}

void ResultsBoosterTweener::ApplyValue() { results_tweeners::Reveal(m_image, m_fValue); }

void ResultsBoosterAttachToText::Describe(Fields<ResultsBoosterAttachToText>& f) {
    f.Base<Component>();
    FIELD(m_attachText);
}

void ResultsBoosterAttachToText::OnLateFrame(float) {
    if (!m_attachText && Object().Parent()) m_attachText = Object().Parent()->Get<TextLabel>();
    if (!m_attachText) return;
    UIRect& rect = UIRect::Of(Object());
    // Set on each frame because the width changes while a total counts up; only x moves.
    rect.SetAnchoredPosition({m_attachText->TextBounds().width, rect.AnchoredPosition().y});
}
