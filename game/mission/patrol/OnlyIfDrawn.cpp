/*
 * Asks PatrolManager once, on loading, whether a listed type was drawn; an empty list counts as
 * none drawn and switches the object off.
 */
#include "game/mission/patrol/OnlyIfDrawn.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/mission/patrol/PatrolManager.h"

void OnlyIfDrawn::Describe(Fields<OnlyIfDrawn>& f) {
    f.Base<Component>();
    FIELD(m_types);
}

void OnlyIfDrawn::OnLoaded() {
    const PatrolManager* patrol = PatrolManager::GetInstance();
    if (patrol && std::ranges::none_of(m_types, [&](PatrolSpawnerTypes type) { return patrol->HasDrawn(type); }))
        Object().SetActive(false);
}
