#pragma once

#include "game/services/shop/DealView.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"

// Asks whoever leaves the page of a deal that has run out whether they really don't want it.
class UIDialog_LastChanceDeal final : public ZRUIDefaultDialog, public DealView {
public:
    static void Describe(Fields<UIDialog_LastChanceDeal>& f);

    void SetDefinition(ZRUIDialogDefinition& definition);  // what its buttons do
    void SetUp(const AS_IAPItem& item);
    void Close() override;

private:
    Ref<TextLabel> m_dealPackText;
};
