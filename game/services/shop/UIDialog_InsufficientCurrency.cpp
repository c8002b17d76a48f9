#include "game/services/shop/UIDialog_InsufficientCurrency.h"

#include "engine/data/Fields.h"

void UIDialog_InsufficientCurrency::Describe(Fields<UIDialog_InsufficientCurrency>& f) { f.Base<ZRUIDialogBase>(); }
