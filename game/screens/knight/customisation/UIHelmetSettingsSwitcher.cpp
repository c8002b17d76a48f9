/*
 * Lets the player change the helm's shape and the colour of its lenses, free with a subscription
 * and for hard currency without one. The shape is an index into m_helmetIDList, where 0 stands for
 * the helm's own shape. Changes of shape pass through Refresh, which equips the style, and changes
 * of colour go through the preferences; both then use Redress to update the knight, save the game
 * and send the profile. Payment ends in a callback that may run after the panel has gone, so what
 * it needs is copied into it.
 */
#include "game/screens/knight/customisation/UIHelmetSettingsSwitcher.h"

#include <algorithm>
#include <utility>

#include "engine/core/LetterCase.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/platform/Preferences.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/actions/UIActions.h"

namespace helmet_settings {

WargearManager& Dresser() { return WargearManagers::Get(KnightInstance::Player); }

// Needs no panel: who lacks the gold may leave for the shop before paying.
void Redress() {
    GameData& data = GameData::GetInstance();
    // The knight's state is brought up to date first, so that the dresser, the saved game and the
    // profile sent all follow from it.
    data.GetMainKnightState()->RefreshFromInventoryAndGameData();
    Dresser().RefreshKnight();
    data.RequestSaveGame();
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->TriggerKnightProfileSend();
}

void Spend(const UnlockDef& def, std::string_view whatID, UIActions::CompletedFunc completed) {
    const std::string question = GameText::Format("STR_APPLYITEMFORCURRENCY", GameText::Get(whatID),
                                                  GameText::GetCurrencyString(ECurrencyType::Hard, def.m_hardCurrency));
    // The question already contains the price, hence dontAppendCost.
    UIActions::SpendCurrency(question, false, def.m_hardCurrency, 0, 0, std::move(completed),
                             {.forceConfirmation = true, .dontAppendCost = true});
}

}  // namespace helmet_settings

void UIHelmetSettingsSwitcher::Describe(Fields<UIHelmetSettingsSwitcher>& f) {
    f.Base<Component>();
    FIELD(m_helmetIDList);
    FIELD(m_currentHelmetStyleText).Required();
    FIELD(m_helmetSwitchButton).Required();
    FIELD(m_resetHelmetButton).Required();
    FIELD(m_helmetLenseOrangeButton).Required();
    FIELD(m_helmetLenseBlueButton).Required();
    FIELD(m_helmetLenseGreenButton).Required();
    FIELD(m_helmetLensePurpleButton).Required();
}

void UIHelmetSettingsSwitcher::OnEnabled() {
    const WargearManager& dresser = helmet_settings::Dresser();
    // A remembered shape means the helm stands reset, so the panel starts at index 0 whatever is
    // equipped.
    const bool wasReset = !dresser.GetHelmModelBeforeReset().empty();
    m_currentHelmetStyleIndex = wasReset ? 0 : FindStyle(dresser.GetEquippedHelmModelID());

    const auto bind = [this](Button& button, std::function<void()> action) {
        // The handles are kept so that OnDisabled can drop them; otherwise enabling the panel
        // again would leave two listeners on each button.
        m_clicks.push_back(button.onClick.Listen(std::move(action)));
    };
    bind(*m_helmetLenseOrangeButton, [this] { SetHelmetEyeColour(c_orangeHelmetColourKey); });
    bind(*m_helmetLenseBlueButton, [this] { SetHelmetEyeColour(c_blueHelmetColourKey); });
    bind(*m_helmetLenseGreenButton, [this] { SetHelmetEyeColour(c_greenHelmetColourKey); });
    bind(*m_helmetLensePurpleButton, [this] { SetHelmetEyeColour(c_purpleHelmetColourKey); });
    bind(*m_resetHelmetButton, [this] { ResetHelmetStyle(); });
    if (ZRStoreManager::IsSubscriptionValid())
        bind(*m_helmetSwitchButton, [this] { CycleHelmet(); });
    else
        bind(*m_helmetSwitchButton, [this] { PurchaseRandomHelmetStyle(); });
    ShowStyle();
}

void UIHelmetSettingsSwitcher::OnDisabled() { m_clicks.clear(); }

// An unknown or empty id gives 0, the same as the helm's own shape, so the result can index the
// list whenever the list is not empty.
int UIHelmetSettingsSwitcher::FindStyle(std::string_view helmID) const {
    const auto style = std::ranges::find(m_helmetIDList, helmID);
    return style == m_helmetIDList.end() ? 0 : static_cast<int>(style - m_helmetIDList.begin());
}

void UIHelmetSettingsSwitcher::ShowStyle() {
    const bool free = ZRStoreManager::IsSubscriptionValid();
    const std::string style =
        m_helmetIDList.empty() ? "" : GameText::Get("STR_HELMSTYLE_" + m_helmetIDList[m_currentHelmetStyleIndex]);
    m_currentHelmetStyleText->SetText(
        GameText::Get(free ? "STR_WARGEAR_HELMET_STYLE" : "STR_WARGEAR_RANDOM_HELMET_STYLE") + " : " + style);
    // A helm that belongs to the livery blocks the button in both cases. Without a subscription
    // there must also be a style left to draw.
    m_helmetSwitchButton->SetInteractable(free ? !helmet_settings::Dresser().IsHelmOfLivery() : CanBuyStyle());
}

// The style is equipped before Redress saves and sends it. ShowStyle comes last because whether
// the button can be pressed depends on what is worn now.
void UIHelmetSettingsSwitcher::Refresh() {
    if (!m_helmetIDList.empty())
        helmet_settings::Dresser().SetEquippedHelmModel(m_helmetIDList[m_currentHelmetStyleIndex]);
    helmet_settings::Redress();
    ShowStyle();
}

void UIHelmetSettingsSwitcher::CycleHelmet() {
    if (!m_helmetIDList.empty())
        m_currentHelmetStyleIndex = (m_currentHelmetStyleIndex + 1) % static_cast<int>(m_helmetIDList.size());
    Refresh();
}

// Pressed again, if only on another day, it brings back the shape, which may have been paid for.
void UIHelmetSettingsSwitcher::ResetHelmetStyle() {
    const bool isReset = m_currentHelmetStyleIndex == 0;
    // Works as a toggle between 0 and the remembered shape. If that shape is not in the list,
    // FindStyle gives 0 and the index stays where it is.
    m_currentHelmetStyleIndex = isReset ? FindStyle(helmet_settings::Dresser().GetHelmModelBeforeReset()) : 0;
    Refresh();
}

void UIHelmetSettingsSwitcher::PurchaseRandomHelmetStyle() {
    // Asked again at the press, since the button was bound when the panel was enabled and a
    // subscription may have begun since.
    if (ZRStoreManager::IsSubscriptionValid()) return CycleRandomHelmet();
    if (!CanBuyStyle()) return;
    const UnlockDef& def = GameData::GetInstance().GetUnlockDefs().GetUnlockDef(c_randomHelmetID);
    // CanBuyStyle has made sure that a style can be drawn, so the index is valid. The callback
    // copies this id for the case that the panel is gone by then; a panel still there makes its
    // own draw.
    const std::string& drawn = m_helmetIDList[GetRandomHelmetIndexUnique()];
    helmet_settings::Spend(def, "STR_WARGEAR_HELMET_STYLE", [panel = Ref(this), drawn] {
        if (panel) return panel->CycleRandomHelmet();
        helmet_settings::Dresser().SetEquippedHelmModel(drawn);
        helmet_settings::Redress();
    });
}

bool UIHelmetSettingsSwitcher::CanBuyStyle() const {
    return !helmet_settings::Dresser().IsHelmOfLivery() && !GetDrawableStyles().empty();
}

void UIHelmetSettingsSwitcher::CycleRandomHelmet() {
    m_currentHelmetStyleIndex = GetRandomHelmetIndexUnique();
    Refresh();
}

// Neither the helm's own shape nor the last one, which only the pass gives, nor the one that is worn, nor what the
// reset button brings back for nothing.
std::vector<int> UIHelmetSettingsSwitcher::GetDrawableStyles() const {
    const int worn = FindStyle(helmet_settings::Dresser().GetEquippedHelmModelID());
    const int beforeReset = FindStyle(helmet_settings::Dresser().GetHelmModelBeforeReset());
    std::vector<int> styles;
    // With 6 styles the loop runs from 1 to 4; if 2 is worn and 4 was worn before the reset, 1 and
    // 3 remain. An id that FindStyle does not know gives 0, which excludes nothing more. Two
    // styles or fewer leave nothing to draw.
    for (int i = 1; i + 1 < std::ssize(m_helmetIDList); ++i)
        if (i != m_currentHelmetStyleIndex && i != worn && i != beforeReset) styles.push_back(i);
    return styles;
}

int UIHelmetSettingsSwitcher::GetRandomHelmetIndexUnique() const {
    const std::vector<int> styles = GetDrawableStyles();
    // With nothing to draw the index stays as it is, so callers get a usable value either way.
    return styles.empty() ? m_currentHelmetStyleIndex : styles[SharedRandom::Range(0, static_cast<int>(styles.size()))];
}

void UIHelmetSettingsSwitcher::SetHelmetEyeColour(std::string_view colour) {
    ShowStyle();
    if (ZRStoreManager::IsSubscriptionValid()) return UpdateColourAndRefresh(std::string(colour));
    if (Preferences::GetString(WargearManager::c_helmetLensColourKey) == colour) return;  // nothing to pay for
    const std::string unlockID = std::string(c_unlockdeflensID) + LowerCase(colour);
    const UnlockDef& def = GameData::GetInstance().GetUnlockDefs().GetUnlockDef(unlockID);
    // The lookup returns a reference and not a null, so the id is compared to make sure that the
    // record is the one asked for; if not, nothing is offered for sale.
    if (def.m_unlockId != unlockID) return;
    const std::string colourID = "STR_WARGEAR_LENS_" + std::string(colour);
    // The colour is copied into a string because the view may not last until the payment
    // completes. No panel is captured, so the change goes through even if the panel has closed.
    helmet_settings::Spend(def, colourID, [colour = std::string(colour)] { UpdateColourAndRefresh(colour); });
}

void UIHelmetSettingsSwitcher::UpdateColourAndRefresh(const std::string& colour) {
    // The colour is stored before Redress, which is given no colour of its own.
    Preferences::SetString(WargearManager::c_helmetLensColourKey, colour);
    Preferences::Save();  // it may have been paid for
    helmet_settings::Redress();
}
