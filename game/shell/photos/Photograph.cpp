#include "game/shell/photos/Photograph.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/online/server/ServerRivals.h"

void Photograph::Describe(Fields<Photograph>& f) {
    f.Base<Component>();
    FIELD(path);
    FIELD(size);
    FIELD(after);
    FIELD(cutOut);
}

void PosedKnight::Describe(Fields<PosedKnight>& f) {
    f.Base<Component>();
    FIELD(m_inventory);
    FIELD(m_livery);
    FIELD(m_rival);
    FIELD(m_stance);
    FIELD(m_dresser);
}

void PosedKnight::OnFirstFrame() {
    auto knight = std::make_shared<KnightState>();
    if (const ServerRival* rival = ServerRivals::Find(m_rival)) {
        knight = rival->MakeKnight();
    } else {
        GameData::GetInstance().GetInventory().LoadDefaultInventory(m_inventory, knight.get());
        knight->ApplySpecialLivery(m_livery);
    }
    const SceneObject* family = Template::Find(KnightModel::GetBareTemplatePath(knight->m_knightMesh));
    if (!family) return;
    WargearManager& dresser = WargearManagers::Get(m_dresser);
    dresser.Init(knight, &family->Copy({.parent = &Object()}), nullptr, true);
    dresser.SetStanceAnim(m_stance);
}
