#include "game/items/look/WargearItem.h"

#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "game/items/knight/WargearDatabase.h"

namespace {

const Vec3 kOstrevanHelmOffset{0, -0.15f, -0.63f};  // metres

SceneObject* AttachPointOf(const WargearItemAttachment& attachment, const SceneObject& knightRoot) {
    const WargearAttachmentDef* def = WargearDatabase::FindAttachmentDef(attachment.m_attachPoint);
    return attachment.m_child && def ? knightRoot.FindDescendant(def->attachPoint) : nullptr;
}

}  // namespace

void WargearItemAttachment::Describe(Fields<WargearItemAttachment>& f) {
    FIELD(m_child);
    FIELD(m_attachPoint);
}

void WargearItem::Describe(Fields<WargearItem>& f) {
    f.Base<Component>();
    FIELD(m_Attachments);
    FIELD(m_DiffuseMapFileName);
    FIELD(m_SpecularMapFileName);
    FIELD(m_NormalMapFileName);
    FIELD(m_PrimaryMaskFileName);
    FIELD(m_SecondaryMaskFileName);
    FIELD(m_TrimMaskFileName);
    FIELD(m_DamageMapFileName);
}

std::vector<SceneObject*> WargearItem::Attach(SceneObject& knightRoot, bool doOstrevanKnightHelmPosTweak) const {
    std::vector<SceneObject*> attached;
    for (const WargearItemAttachment& attachment : m_Attachments) {
        SceneObject* point = AttachPointOf(attachment, knightRoot);
        if (!point) continue;
        SceneObject& part = *attachment.m_child;
        part.SetParent(point, Keep::LocalPlace);
        part.SetLocalPosition(doOstrevanKnightHelmPosTweak ? kOstrevanHelmOffset : Vec3());
        part.SetLocalRotation(Quat());
        part.SetLocalScale(Vec3(1));
        attached.push_back(&part);
    }
    return attached;
}

void WargearItem::DoPreviewAttachment() const {
    const SceneObject* knight = Scenes::FindByName("Player");
    if (!knight) return;
    for (const WargearItemAttachment& attachment : m_Attachments)
        if (const SceneObject* point = AttachPointOf(attachment, *knight))
            attachment.m_child->SetPlace(point->Position(), point->Rotation());
}
