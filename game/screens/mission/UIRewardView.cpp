/*
 * Registers the reward view with its base's fields and none of its own.
 */
#include "game/screens/mission/UIRewardView.h"

#include "engine/data/Fields.h"

void UIRewardView::Describe(Fields<UIRewardView>& f) { f.Base<Component>(); }
