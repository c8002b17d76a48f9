/*
 * Shows the player's balances and medals, and keeps the bar's buttons and layout in step with
 * where the player is. OnFrame slides the bar and, when Slide returns true, updates the layout,
 * the balances and the shop glow. For each currency UpdateBalances chooses a target, which is the
 * real balance or the held amount if it is locked, and CountTowards moves the shown number towards
 * it. Every change of locks goes through SetLockedState, which captures the held amounts that
 * RevealCurrency later raises.
 */
#include "game/shell/widgets/UICurrencyBar.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UIPlayerLevelDisplay.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace currency_bar {

constexpr ECurrencyType kCurrencies[] = {ECurrencyType::Soft, ECurrencyType::Hard, ECurrencyType::ValourMedal};
// The two paces meet at a gap of 30, since 30 * 5 = 150. Wider gaps close ever more slowly as they
// shrink, and the last 30 run at a steady 150 per second.
constexpr double kGapsClosed = 5;      // per second
constexpr double kSlowestCount = 150;  // per second
constexpr float kSpewInset = 32;       // canvas units from a label's pivot to its icon

int BalanceOf(ECurrencyType type) { return GameData::GetInstance().GetPlayerData().GetCurrency(type); }

void Allow(ZRUIScreenButton* button, bool allowed) {
    if (button) button->SetInteractable(allowed);
}

}  // namespace currency_bar

bool CurrencyBarLockedState::IsLocked(ECurrencyType type) const {
    if (type == ECurrencyType::Soft) return softCurrencyLocked;
    return type == ECurrencyType::Hard ? hardCurrencyLocked : valourMedalCurrencyLocked;
}

void UICurrencyBar::Describe(Fields<UICurrencyBar>& f) {
    f.Base<UISlidingBar>();
    FIELD(m_playerLevelDisplay);
    FIELD(m_hardCurrencyValue);
    FIELD(m_softCurrencyValue);
    FIELD(m_valourMedalCurrencyValue);
    FIELD(m_starCountValue);
    FIELD(m_patrolCountValue);
    FIELD(m_shopButton);
    FIELD(m_shopButtonGlow);
    FIELD(m_VIPButton);
    FIELD(m_IntegrityButton);
    FIELD(m_OptionsButton);
    FIELD(m_leftPanelOriginTransform);
    FIELD(m_mainBarSectionTransform);
    FIELD(m_leftSectionWidth);
    FIELD(m_leftSectionWidthWithoutOptionsButton);
    OPERATION(OpenScreen);
}

void UICurrencyBar::OnCreated() {
    if (!s_Instance) s_Instance = this;  // of a screen group that arrives twice, the first stays
    UISlidingBar::OnCreated();
}

void UICurrencyBar::Show() {
    UISlidingBar::Show();
    // Medals have no count of their own in OnFrame, which rewrites them only when the language
    // changes, so they are brought up to date here.
    RefreshMedals();
}

void UICurrencyBar::Hide(bool bImmediate) {
    m_bDontAnimateValues = true;
    UISlidingBar::Hide(bImmediate);
}

void UICurrencyBar::RefreshMedals() {
    const int patrolMedals = GameData::GetInstance().GetPlayerData().GetNumPatrolMedals();
    if (m_starCountValue)
        m_starCountValue->SetText(GameText::Format("STR_STAR_MEDALS_X", GameDataUnlocking::GetCurrentTotalStars()));
    if (m_patrolCountValue) m_patrolCountValue->SetText(GameText::Format("STR_PATROL_MEDALS_X", patrolMedals));
}

// Buttons

void UICurrencyBar::OpenScreen(std::string_view name) {
    const ZRUIScreen* current = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    if (!current || !current->CanProcessInput()) return;  // as a screen's own buttons would refuse
    UIActions::GoToScreen(name);
}

void UICurrencyBar::SetShopButtonEnabled(bool enabled) {
    currency_bar::Allow(m_shopButton, enabled);
    if (m_shopButtonGlow) m_shopButtonGlow->SetEnabled(enabled);
}

void UICurrencyBar::SetButtonsEnabled(bool enabled) {
    SetShopButtonEnabled(enabled);
    currency_bar::Allow(m_VIPButton, enabled);
    // While structural integrity is off its button stays as it is, or enabling the whole bar would
    // bring it back.
    if (m_structuralIntegrityEnabled) currency_bar::Allow(m_IntegrityButton, enabled);
    currency_bar::Allow(m_OptionsButton, enabled);
}

void UICurrencyBar::SetStructuralIntegrityEnabled(bool enabled) {
    m_structuralIntegrityEnabled = enabled;
    currency_bar::Allow(m_IntegrityButton, enabled);
}

// In a mission, which has no options button, all moves up to the left. It leaves the corner where the pause button was,
// whose second click would otherwise open the shop.
void UICurrencyBar::SetOptionsButtonVisible(bool visible) {
    if (m_OptionsButton) m_OptionsButton->Object().SetActive(visible);
    // With widths of 300 and 200, hiding the button gives an inset of 200 and a shift of -100.
    // Both edges of the main section move 100 to the left, so it keeps its width, and
    // GetRightInset then returns 100.
    const int inset = visible ? m_leftSectionWidth : m_leftSectionWidthWithoutOptionsButton;
    const int shift = inset - m_leftSectionWidth;
    if (UIRect* main = m_mainBarSectionTransform)
        main->SetOffsets(Vec2(inset, main->OffsetMin().y), Vec2(shift, main->OffsetMax().y));
    if (UIRect* left = m_leftPanelOriginTransform) left->SetAnchoredPosition(Vec2(shift, left->AnchoredPosition().y));
}

float UICurrencyBar::GetRightInset() const {
    return m_mainBarSectionTransform ? -m_mainBarSectionTransform->OffsetMax().x : 0;
}

// Locks

void UICurrencyBar::LockDisplay(bool softCurrency, bool hardCurrency, bool xpBar) {
    // The valour medal lock isn't among the arguments and is carried over unchanged.
    SetLockedState({softCurrency, hardCurrency, m_lockedState.valourMedalCurrencyLocked, xpBar});
}

void UICurrencyBar::PushLockedState() { m_lockedStateStack.push_back(m_lockedState); }

void UICurrencyBar::PopLockedState() {
    if (m_lockedStateStack.empty()) return;
    // The stack saves only which locks were set, not the held amounts. A currency that this locks
    // anew therefore holds its balance as of now, not as of the push.
    SetLockedState(m_lockedStateStack.back());
    m_lockedStateStack.pop_back();
}

void UICurrencyBar::SetLockedState(CurrencyBarLockedState state) {
    // Only a currency that goes from unlocked to locked is captured. One that is locked already
    // keeps its held amount, with whatever was revealed of it. The loop needs the old state, so
    // m_lockedState may change only after it. To keep a reward hidden, lock before it is credited.
    for (const ECurrencyType type : currency_bar::kCurrencies)
        if (state.IsLocked(type) && !m_lockedState.IsLocked(type))
            m_balances[static_cast<size_t>(type)].held = currency_bar::BalanceOf(type);
    m_lockedState = state;
    if (m_playerLevelDisplay) m_playerLevelDisplay->SetLocked(state.xpBarLocked);
}

void UICurrencyBar::RevealCurrency(ECurrencyType curType, int count) {
    const auto index = static_cast<size_t>(curType);
    // A negative type becomes a huge index in the cast and is refused here as well.
    if (index >= m_balances.size()) return;
    int& held = m_balances[index].held;
    // With 100 held and a balance of 150, revealing 80 gives 150, not 180. The sum is taken in 64
    // bits so that a large count can't overflow.
    held = static_cast<int>(std::min<int64_t>(int64_t{held} + count, currency_bar::BalanceOf(curType)));
}

// The frame

TextLabel* UICurrencyBar::LabelOf(ECurrencyType type) const {
    // Any type other than Soft and Hard ends up at the valour medal label.
    if (type == ECurrencyType::Soft) return m_softCurrencyValue;
    return type == ECurrencyType::Hard ? m_hardCurrencyValue : m_valourMedalCurrencyValue;
}

Vec3 UICurrencyBar::GetCurrencySpewDestination(ECurrencyType type) const {
    const TextLabel* label = LabelOf(type);
    // Without a label the icons head for the bar itself.
    return (label ? label->Object() : Object()).PointToWorld({currency_bar::kSpewInset, 0, 0});
}

void UICurrencyBar::OnFrame(float) {
    if (Slide(Edge::Top)) {
        const bool inFrontEnd = FrontEnd::GetInstance() != nullptr;
        // The exchange stores the new state and returns the old one, so the layout is touched only
        // in the frame in which the two differ.
        if (std::exchange(m_optionsButtonVisible, inFrontEnd) != inFrontEnd) SetOptionsButtonVisible(inFrontEnd);
        UpdateBalances();
        PulseShopGlow();
    }
    // Cleared even when Slide returned false, so a jump asked for by Hide lasts for one OnFrame
    // only.
    m_bDontAnimateValues = false;
}

void UICurrencyBar::UpdateBalances() {
    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    const bool newLanguage = std::exchange(m_writtenIn, language) != language;
    if (newLanguage) RefreshMedals();

    for (const ECurrencyType type : currency_bar::kCurrencies) {
        Balance& balance = m_balances[static_cast<size_t>(type)];
        const int target = m_lockedState.IsLocked(type) ? balance.held : currency_bar::BalanceOf(type);
        // The currency text is written again in a new language even if its number stands still.
        if (balance.shown == target && !newLanguage) continue;
        balance.shown = CountTowards(balance.shown, target);
        if (TextLabel* label = LabelOf(type)) label->SetText(GameText::GetCurrencyString(type, balance.shown));
    }
}

// From 0 to 1000 in a frame of 0.02 seconds, the pace is 5000 and the step 100, so 100 is shown.
// With 10 to go the pace is 150 and the step 3. The step is at least 1, or short frames would
// truncate it to 0 and the count would stall. The clamp keeps it from overshooting in either
// direction. The gap is a double because the difference of two ints could overflow.
int UICurrencyBar::CountTowards(int iCurr, int iTarget) const {
    using namespace currency_bar;
    if (m_bDontAnimateValues) return iTarget;
    const double gap = static_cast<double>(iTarget) - iCurr;
    const double pace = std::max(std::abs(gap) * kGapsClosed, kSlowestCount);
    const double step = std::max(1.0, std::trunc(pace * Time::UnscaledDelta()));
    return static_cast<int>(iCurr + std::clamp(gap, -step, step));
}

void UICurrencyBar::PulseShopGlow() {
    // Unscaled time keeps the glow going when the game's time is slowed or stopped. One wave lasts
    // a second, and the alpha swings between 0 and 1 from a start at 0.5.
    m_glowTimer += Time::UnscaledDelta();
    if (m_glowTimer > 1) m_glowTimer = 0;
    if (m_shopButtonGlow) m_shopButtonGlow->SetAlpha(0.5f + 0.5f * std::sin(2 * Math::kPi * m_glowTimer));
}
