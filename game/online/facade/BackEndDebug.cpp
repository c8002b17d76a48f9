#include "game/online/facade/BackEndDebug.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"

void BackEndDebug::Describe(Fields<BackEndDebug>& f) {
    f.Base<Component>();
    FIELD(m_label).Required();
}

void BackEndDebug::OnFirstFrame() {}

void BackEndDebug::OnLateFrame(float) {}
