/*
 * Draws the knight's structural integrity as a two-part gauge and opens the repair dialog when
 * pressed. Each frame reads the integrity afresh, picks a colour band for it, and fades a pulsing
 * border in while the lowest band holds and out again otherwise. The two tweeners carry the fade
 * and the pulse from frame to frame.
 */
#include "game/screens/knight/status/KnightRepairButton.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/screens/knight/status/UIDialog_RepairKnight.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace repair_button {
constexpr float kAlphaOfDamage = 0.4f;
constexpr float kPulseBrightness = 0.2f;
}  // namespace repair_button

void KnightRepairButton::Describe(Fields<KnightRepairButton>& f) {
    f.Base<Component>();
    FIELD(m_borderBG).Required();
    FIELD(m_border).Required();
    FIELD(m_fill).Required();
    FIELD(m_invertedFill).Required();
    FIELD(m_divisions);
    FIELD(m_colours);
    OPERATION(RepairKnight);
}

// It stands on a bar outside the screens. When a mission is left, the bar is still there for a moment in the dark.
void KnightRepairButton::RepairKnight() {
    const ZRUIScreen* current = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    if (current && current->CanProcessInput()) UIDialog_RepairKnight::Request();
}

void KnightRepairButton::OnFirstFrame() {
    m_inOutAlpha.Reset();
    m_pulse.Start();
    OnFrame(0);
}

void KnightRepairButton::OnFrame(float) {
    using namespace repair_button;
    // Guards what follows: with no colours, size() - 1 would wrap round and front() would have
    // nothing to return.
    if (m_colours.empty()) return;
    const float integrity = GameData::GetInstance().GetPlayerData().GetStructuralIntegrity();
    m_fill->SetFillAmount(integrity);
    m_invertedFill->SetFillAmount(1 - integrity);

    // Counts the divisions at or below the integrity. With divisions 0.3 and 0.6, 0.2 gives 0,
    // exactly 0.3 gives 1 and 0.7 gives 2. The next line keeps the index inside the colours if too
    // few are set.
    const size_t passed = std::ranges::upper_bound(m_divisions, integrity) - m_divisions.begin();
    const size_t band = std::min(passed, m_colours.size() - 1);
    m_fill->SetColor(m_colours[band]);
    m_invertedFill->SetColor(m_colours[band].WithAlpha(kAlphaOfDamage));

    if (band == 0)
        m_inOutAlpha.Forward();
    else
        m_inOutAlpha.Backward();
    m_inOutAlpha.Update(true);
    m_pulse.Update(true);

    const float alpha = m_inOutAlpha.GetValue();
    m_borderBG->Object().SetActive(alpha != 0);
    if (alpha == 0) return;
    // Brightens the three channels alike and cuts each at 1: with a pulse value of 1, a red of 0.9
    // would reach 1.1.
    const float lift = kPulseBrightness * m_pulse.GetValue();
    const Color& warning = m_colours.front();
    const Color lit{std::min(warning.r + lift, 1.f), std::min(warning.g + lift, 1.f), std::min(warning.b + lift, 1.f),
                    alpha};
    m_borderBG->SetColor(lit);
    m_border->SetColor(lit);
}
