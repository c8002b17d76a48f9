#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/items/knight/KnightModel.h"

struct WargearItemAttachment {
    static void Describe(Fields<WargearItemAttachment>& f);

    Ref<SceneObject> m_child;   // a part of the item's model, below its root
    std::string m_attachPoint;  // the id of a WargearAttachmentDef
};

// What each part gets with the message "OnAttach", once it hangs on a knight.
struct WeaponWargearAttachData {
    SceneObject* KnightRoot() const { return m_knightRoot; }
    ::KnightInstance KnightInstance() const { return m_knightInst; }

    Ref<SceneObject> m_knightRoot;
    ::KnightInstance m_knightInst = ::KnightInstance::Count;
};

// On the root of a helm's or weapon's model: which of its parts hang where on a knight, and what it is painted from.
class WargearItem final : public Component {
public:
    static void Describe(Fields<WargearItem>& f);

    // Moves the parts into the knight, and gives those that found their attach point.
    std::vector<SceneObject*> Attach(SceneObject& knightRoot, bool doOstrevanKnightHelmPosTweak) const;
    // For authors: lays them on the object "Player", but leaves them in the item.
    void DoPreviewAttachment() const;

    std::vector<WargearItemAttachment> m_Attachments;
    std::string m_DiffuseMapFileName;  // all under "Wargear/ItemTextures"
    std::string m_SpecularMapFileName;
    std::string m_NormalMapFileName;
    std::string m_PrimaryMaskFileName;
    std::string m_SecondaryMaskFileName;
    std::string m_TrimMaskFileName;
    std::string m_DamageMapFileName;
};
