#include "game/liveops/quests/QuestsData.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"

namespace {

struct BoundQuestsData {
    std::shared_ptr<QuestsData> data;
};

}  // namespace

void QuestsData::Describe(Fields<QuestsData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(QuestDefs);
}

void QuestsData::Init() {
    constexpr std::string_view kName = "QuestsData";
    ZRXmlResourceContainer::Load(kName);
    const auto loaded = ZRXmlResources::Instance().Find<QuestsData>(kName);
    PerRun<BoundQuestsData>().data = loaded ? loaded : std::make_shared<QuestsData>();
}

QuestsData& QuestsData::Get() {
    if (!PerRun<BoundQuestsData>().data) Init();
    return *PerRun<BoundQuestsData>().data;
}
