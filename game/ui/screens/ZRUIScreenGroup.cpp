#include "game/ui/screens/ZRUIScreenGroup.h"

#include "engine/canvas/Canvas.h"
#include "engine/data/Fields.h"
#include "game/ui/screens/UISafeZones.h"
#include "game/ui/screens/ZRUICommon.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void ZRUIScreenGroup::Describe(Fields<ZRUIScreenGroup>& f) {
    f.Base<Component>();
    FIELD(UICommon);
    FIELD(UICanvas);
    FIELD(ThisScene);
    FIELD(ParentScene);
    FIELD(m_dontUseSafeZone);
}

void ZRUIScreenGroup::OnCreated() {
    ZRUIScreenManager::OnScreenGroupLoaded(*this);
    SetEnabled(false);
    if (!m_dontUseSafeZone) Object().GetOrAdd<ZRUISafeZone>();
}
