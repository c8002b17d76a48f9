/*
 * Fills a dialog with the product title and the DealView display of one deal, and removes the item
 * icons when it closes.
 */
#include "game/services/shop/UIDialog_LastChanceDeal.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"

void UIDialog_LastChanceDeal::Describe(Fields<UIDialog_LastChanceDeal>& f) {
    f.Base<ZRUIDefaultDialog>();
    f.Base<DealView>();
    FIELD(m_dealPackText).Required();
}

void UIDialog_LastChanceDeal::SetDefinition(ZRUIDialogDefinition& definition) { m_definition = &definition; }

void UIDialog_LastChanceDeal::SetUp(const AS_IAPItem& item) {
    m_dealPackText->SetText(item.GetProductTitle());
    ShowDeal(item);
}

void UIDialog_LastChanceDeal::Close() {
    // The icons belong to the DealView half of the class, so they are destroyed here before the
    // dialog half closes.
    DestroyItemIcons();
    ZRUIDefaultDialog::Close();
}
