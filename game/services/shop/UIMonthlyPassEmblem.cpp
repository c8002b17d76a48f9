/*
 * Shows the days left on the monthly pass and one of three coloured emblems to match. The display
 * is worked out anew on being enabled and whenever the store reports that the pass is initialised
 * or a purchase is completed.
 */
#include "game/services/shop/UIMonthlyPassEmblem.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/analytics/ZRServicesEngine.h"
#include "game/services/purchases/ZRStoreManager.h"

void UIMonthlyPassEmblem::Describe(Fields<UIMonthlyPassEmblem>& f) {
    f.Base<Component>();
    FIELD(m_greenMonthlyPassEmblem);
    FIELD(m_yellowMonthlyPassEmblem);
    FIELD(m_redMonthlyPassEmblem);
    FIELD(m_daysRemainingText).Required();
    FIELD(m_boundaryForYellowEmblem);
    FIELD(m_boundaryForRedEmblem);
}

void UIMonthlyPassEmblem::OnEnabled() {
    ZRStoreManager& store = ZRStoreManager::GetInstance();
    // If the services are not ready yet, the first update is left to the signals below.
    if (ZRServicesEngine::IsInitialised()) UpdateMonthlyPassUI();
    m_initialised = store.OnPassInitialised.Listen([this] { UpdateMonthlyPassUI(); });
    m_purchased = store.OnPurchaseCompleted.Listen([this] { UpdateMonthlyPassUI(); });
}

void UIMonthlyPassEmblem::OnDisabled() {
    // Both callbacks hold a bare this, so they must not outlast the time the component is enabled.
    m_initialised.End();
    m_purchased.End();
}

void UIMonthlyPassEmblem::UpdateMonthlyPassUI() {
    const auto& pass = ZRStoreManager::GetInstance().MonthlyPassInfo();
    const bool isValid = ZRStoreManager::IsSubscriptionValid();
    // The pass is read only while the subscription is valid; otherwise the count is 0.
    const int days = isValid ? BackEndTime::TimeUntil(pass->expires).Days() : 0;
    m_daysRemainingText->SetText(fmt::format("{} {}", days, GameText::Get("STRIAP_MONTHLYPASS_SHARED_DAYS")));
    // With the default boundaries 15 days are green, 14 and 7 are yellow, and 6 are red.
    SetEmblemColour(days >= m_boundaryForYellowEmblem ? EmblemColorType::Green
                    : days < m_boundaryForRedEmblem   ? EmblemColorType::Red
                                                      : EmblemColorType::Yellow);
}

void UIMonthlyPassEmblem::SetEmblemColour(EmblemColorType colour) {
    SceneUtil::SetActive(m_greenMonthlyPassEmblem, colour == EmblemColorType::Green);
    SceneUtil::SetActive(m_yellowMonthlyPassEmblem, colour == EmblemColorType::Yellow);
    SceneUtil::SetActive(m_redMonthlyPassEmblem, colour == EmblemColorType::Red);
}
