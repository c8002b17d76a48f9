#include "game/screens/knight/wargear/UpgradingItemStats.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"
#include "game/foundation/text/GameText.h"
#include "game/items/InventoryItem.h"
#include "game/screens/knight/wargear/ItemUpgradeDots.h"

namespace {

void WriteOn(TextLabel* label, std::string_view text) {
    if (label) label->SetText(text);
}

void ShowPart(SceneObject* object, bool shown) {
    if (object) object->SetActive(shown);
}

void ShowPart(TextLabel* label, bool shown) {
    if (label) label->Object().SetActive(shown);
}

}  // namespace

void UpgradingItemStats::Describe(Fields<UpgradingItemStats>& f) {
    f.Base<Component>();
    FIELD(m_titleText);
    FIELD(m_gearScoreText);
    FIELD(m_upgradeDots);
    FIELD(m_statsText);
    FIELD(m_questionMark);
    FIELD(m_requirementText);
    FIELD(m_obscuringElement);
    FIELD(m_hits);
    FIELD(m_sparkles);
    FIELD(m_glowTweener);
    FIELD(m_scaleTweener);
    FIELD(m_currentTitleID);
    FIELD(m_futureTitleID);
}

void UpgradingItemStats::Show() {
    Object().SetActive(true);
    TurnOffAllParticles();
    ResetScaleTween();
}

void UpgradingItemStats::Hide() { Object().SetActive(false); }

void UpgradingItemStats::ShowAsExistingItem(const InventoryItem& item) {
    Show();
    ResetGlowTween();
    WriteOn(m_titleText, GameText::Get(m_currentTitleID));
    WriteOn(m_gearScoreText, GameText::GetGearScoreString(item.CalcGearScore()));
    if (m_upgradeDots) m_upgradeDots->SetUp(item.GetMaxNumUpgrades(), item.GetNumUpgrades(), 0);
    WriteOn(m_statsText, item.GetItemStatsText());
    ShowPart(m_statsText, true);
    ShowPart(m_questionMark, false);
    ShowPart(m_requirementText, false);
    ShowPart(m_obscuringElement, false);
    HORRIBLE_ResizeTransformBasedOnText();
}

void UpgradingItemStats::ShowAsFutureItem(const InventoryItem& item, const Proposal& proposal) {
    Show();
    StartGlowPulse();
    WriteOn(m_titleText, GameText::Get(m_futureTitleID));
    WriteOn(m_gearScoreText, GameText::GetGearScoreString(proposal.gearScore));
    if (m_upgradeDots)
        m_upgradeDots->SetUp(item.GetMaxNumUpgrades(), proposal.numUpgrades,
                             proposal.numUpgrades - item.GetNumUpgrades());
    ShowPart(m_statsText, false);
    ShowPart(m_questionMark, true);
    ShowPart(m_obscuringElement, false);
    ShowPart(m_requirementText, proposal.requiredGearScore > 0);
    if (m_requirementText && proposal.requiredGearScore > 0) {
        m_requirementText->SetText(GameText::Get("STR_REQUIRES_GS") + " " +
                                   GameText::GetGearScoreString(proposal.requiredGearScore));
        m_requirementText->SetColor(proposal.fallsShort ? InventoryItem::GetWarningColor() : Color::White());
    }
    HORRIBLE_ResizeTransformBasedOnText();
}

void UpgradingItemStats::DemoteToPastItem() {
    Show();
    ResetGlowTween();
    WriteOn(m_titleText, "");
    ShowPart(m_obscuringElement, true);
}

void UpgradingItemStats::TriggerUpgradedEffects() {
    TurnOnAllParticles();
    StartGlowPulse();
    StartScalePulse();
}

void UpgradingItemStats::TurnOnOrOffAllParticles(bool on) {
    for (const auto* list : {&m_hits, &m_sparkles})
        for (SceneObject* particles : *list) ShowPart(particles, on);
}

void UpgradingItemStats::StartTween(ZRTweenerExtended* tweener) {
    if (!tweener) return;
    tweener->SetEnabled(true);
    tweener->Play(true);
}

void UpgradingItemStats::ResetTween(ZRTweenerExtended* tweener) {
    if (!tweener) return;
    tweener->Reset();
    tweener->SetEnabled(false);
}

void UpgradingItemStats::HORRIBLE_ResizeTransformBasedOnText() {
    SetHeight(m_statsText ? std::max(m_statsText->PreferredHeight() + c_heightOffsetFromText, c_minHeight)
                          : c_minHeight);
}

void UpgradingItemStats::HORRIBLE_ResizeToMinimum() { SetHeight(c_minHeight); }

void UpgradingItemStats::SetHeight(float height) { UIRect::Of(Object()).SetSize(Axis::Vertical, height); }
