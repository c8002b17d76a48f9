#include "game/mission/host/CutsceneSequencer.h"

#include "engine/data/Fields.h"

void CutsceneSequencer::Describe(Fields<CutsceneSequencer>& f) { f.Base<LevelActionSequencer>(); }
void CutsceneSequencer::Begin() {}
void CutsceneSequencer::OnFrame(float) {}
