/*
 * Ties the list of quest definitions to the resource named "QuestsData", and leaves loading and
 * access to BoundResource.
 */
#include "game/liveops/quests/QuestsData.h"

#include "engine/data/Fields.h"
#include "game/foundation/data/BoundResource.h"

void QuestsData::Describe(Fields<QuestsData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(QuestDefs);
}

void QuestsData::Init() { BoundResource<QuestsData>::Init("QuestsData"); }
QuestsData& QuestsData::Get() { return BoundResource<QuestsData>::Get(); }
