#include "game/screens/knight/loot/OpeningCratePanel.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"

void OpeningCratePanel::Describe(Fields<OpeningCratePanel>& f) {
    f.Base<Component>();
    FIELD(m_fill).Required();
}

void OpeningCratePanel::SetProgress(float progress) { m_fill->SetFillAmount(progress); }
