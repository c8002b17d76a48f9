#include "game/combat/shots/BulletManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "game/combat/shots/BulletDef.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/shell/Global.h"

void BulletManager::Describe(Fields<BulletManager>& f) {
    f.Base<Component>();
    FIELD(DefaultDef);
}

void BulletManager::Launch(const std::shared_ptr<BulletDef>& def, Vec3 vFrom, Vec3 vAt, const AttackableObject& parent,
                           int iNPCAttackID, bool bApplyDamageModifier, FactionType sourceFaction) {
    if (!s_Instance || (!def && !s_Instance->DefaultDef)) return;
    s_Instance->m_Bullets.emplace_back().Launch(def ? def : s_Instance->DefaultDef, vFrom, vAt, parent, sourceFaction,
                                                iNPCAttackID, bApplyDamageModifier);
}

void BulletManager::OnFrame(float dt) {
    if (m_Bullets.empty()) return;
    std::optional<Bullet::View> view;
    if (const Camera* camera = Global::GetMainCamera()) {
        // What flies beside the zoom's window still hits.
        const CameraManager* cameras = CameraManager::GetInstance();
        const bool isFilmed = cameras && cameras->GetUnzoomedFrustum();
        view = {isFilmed ? *cameras->GetUnzoomedFrustum() : camera->GetFrustum(), camera->Object().Position()};
    }

    for (size_t i = m_Bullets.size(); i-- > 0;) {
        Bullet bullet = std::move(m_Bullets[i]);  // what it hits may fire back, and so move the list
        if (bullet.Update(dt, view)) {
            m_Bullets.erase(m_Bullets.begin() + i);
        } else {
            m_Bullets[i] = std::move(bullet);
        }
    }
}
