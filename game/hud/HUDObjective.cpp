#include "game/hud/HUDObjective.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/runtime/tweeners/ZRTweener.h"
#include "game/foundation/text/GameText.h"
#include "game/mission/score/ScoreData.h"

void HUDObjective::Describe(Fields<HUDObjective>& f) {
    f.Base<ZRPoolable>();
    FIELD(Layout);
    FIELD(Tweener).Required();
    FIELD(Icon).Required();
    FIELD(InfoLabel).Required();
    FIELD(ObjectiveIconImage);
    FIELD(SuccessIconImage);
    FIELD(FailureIconImage);
    FIELD(IconColorNeutral);
    FIELD(IconColorSuccess);
    FIELD(IconColorFailure);
}

void HUDObjective::Activate() {
    m_fDeactivateTimer = 0;
    m_bDeactivate = false;
    SetIcon(nullptr);
    Icon->SetColor(IconColorNeutral);
    Tweener->Play(true);
    Object().SetActive(true);
}

void HUDObjective::Deactivate(bool success) {
    Icon->SetSprite(success ? SuccessIconImage : FailureIconImage);
    Icon->SetColor(success ? IconColorSuccess : IconColorFailure);
    m_bDeactivate = true;
}

void HUDObjective::Init(std::string_view captionTextID) { InfoLabel->SetText(GameText::Get(captionTextID)); }

void HUDObjective::SetIcon(std::shared_ptr<Sprite> sprite) {
    Icon->SetSprite(sprite ? std::move(sprite) : ObjectiveIconImage);
}

void HUDObjective::OnFrame(float dt) {
    if (!m_bDeactivate) return;
    if (m_fDeactivateTimer < c_fDeactivateTime) {
        if ((m_fDeactivateTimer += dt) >= c_fDeactivateTime) Tweener->Play(false);
    } else if (!Tweener->IsTweening() && Tweener->GetTweenValue() <= 0) {
        ZRPoolManager::ReturnToPool(Object());
    }
}

void HUDObjectiveKillCount::Describe(Fields<HUDObjectiveKillCount>& f) {
    f.Base<HUDObjective>();
    FIELD(CounterLabel).Required();
}

void HUDObjectiveKillCount::Refresh(std::string_view counter) { CounterLabel->SetText(counter); }

void HUDObjectiveTimer::Describe(Fields<HUDObjectiveTimer>& f) {
    f.Base<HUDObjective>();
    FIELD(CounterLabel).Required();
}

void HUDObjectiveTimer::Refresh(float seconds) {
    constexpr int kDigitWidth = 19;  // canvas units
    CounterLabel->SetText(ScoreData::FormatTimeString(seconds, true, kDigitWidth));
}

void HUDObjectiveHealthBar::Describe(Fields<HUDObjectiveHealthBar>& f) {
    f.Base<HUDObjective>();
    FIELD(m_healthBar).Required();
}

void HUDObjectiveHealthBar::Refresh(float fraction) { m_healthBar->SetFillAmount(fraction); }

void HUDObjectivePercentageBar::Describe(Fields<HUDObjectivePercentageBar>& f) {
    f.Base<HUDObjective>();
    FIELD(CounterLabel).Required();
    FIELD(BarFill).Required();
}

void HUDObjectivePercentageBar::Refresh(float fraction) {
    CounterLabel->SetText(GameText::Format("STR_VALUE_PERCENTAGE", fraction * 100));
    BarFill->SetFillAmount(fraction);
}
