#pragma once

#include "game/liveops/quests/QuestTypeBase.h"

// The quests that can be drawn, from assets/data/QuestsData.xml. Their order is that of the progress quests.
class QuestsData final : public ZRXmlResource {
public:
    static void Describe(Fields<QuestsData>& f);

    static void Init();  // without the resource there are no quests
    static QuestsData& Get();

    ZRSerializableList<QuestTypeBase> QuestDefs;
};
