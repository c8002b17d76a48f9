/*
 * Starts the fade, then sets its amount to full at once.
 */
#include "game/screens/mission/InGameUIBackground.h"

#include "engine/data/Fields.h"

void InGameUIBackground::Describe(Fields<InGameUIBackground>& f) { f.Base<ZRUIDialogBoxBackground>(); }

void InGameUIBackground::ShowImmediately() {
    FadeIn();
    m_fFadeAmount = 1;
}
