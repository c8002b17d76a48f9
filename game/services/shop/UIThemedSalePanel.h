/*
 * A clickable sale banner that owns a copy of its sale and counts down to the end of it.
 */
#pragma once

#include <limits>
#include <optional>

#include "engine/scene/Component.h"
#include "game/services/purchases/IAPSale.h"

class RawImage;
class TextLabel;

// A banner for a sale with a theme. A tap opens its page.
class UIThemedSalePanel final : public Component {
public:
    static void Describe(Fields<UIThemedSalePanel>& f);

    void SetUp(const IAPSale& sale);
    void OnClick();
    void UpdateSaleTimerString();

    void OnFrame(float dt) override;

private:
    static constexpr int kNeverWritten = std::numeric_limits<int>::min();

    Ref<TextLabel> m_nameText;
    Ref<RawImage> m_image;
    Ref<TextLabel> m_saleTitleText, m_saleSavingText, m_saleTimer;

    // Empty until SetUp, and a click does nothing until then.
    std::optional<IAPSale> m_iapSale;
    DateTime m_saleEndTime;  // UTC
    bool m_updateTimer = true;
    // Seconds last written, so that equal values are skipped.
    int m_lastTimerSeconds = kNeverWritten;
};
