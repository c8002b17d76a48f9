#pragma once

#include <memory>

#include "engine/scene/Component.h"

class ClipPlayer;
class Image;
class Sprite;
class TextLabel;
class ZRUIScreenButton;

// One of the forge's six crucibles, into which the player puts an ingredient. During a craft it shuts, melts it and
// pours it out, as the Crafting_ForgeAnimator says.
class CraftingSlot final : public Component {
public:
    // Each from 0 to 1; at rest the crucible is open.
    struct Pose {
        float lift = 0;   // of the lid, over the crucible
        float angle = 0;  // of the lid's two wings, 1 is shut
        float lock = 0;   // of the bolt across them
        float fill = 0;   // of molten metal
        float valve = 0;  // 1 lets it out
        float gearScoreAlpha = 1;
    };

    static void Describe(Fields<CraftingSlot>& f);

    int GetIndex() const { return m_slotIndex; }
    void Refresh(bool pipelineInProgress, bool forceLocked);
    void Animate(const Pose& pose);
    void OnPressed();
    void OnRemoveItemPressed();

    void OnCreated() override;

private:
    void ShowLocked();
    void ShowContents(bool pipelineInProgress);
    void AnimateLids(const Pose& pose, bool inProgress);
    void AnimateValve(float opening, bool inProgress);

    int m_slotIndex = 0;
    Ref<SceneObject> m_lockIcon;
    Ref<SceneObject> m_lid, m_leftLid, m_rightLid, m_lidLock;
    Ref<SceneObject> m_valve;
    Ref<SceneObject> m_arrowIcon;
    Ref<Image> m_inProgressIcon;
    Ref<ZRUIScreenButton> m_removeButton;
    Ref<SceneObject> m_vipIndicator;  // may be none
    Ref<Image> m_iconBG, m_icon;
    Ref<Image> m_PVPFlame;
    Ref<TextLabel> m_gearScore;
    std::shared_ptr<Sprite> m_fillingUpSprite;  // of the molten metal, until it is let out
    Ref<ClipPlayer> m_animatedSprite;           // while it is

    bool m_locked = false;
    float m_leftLidXStart = 0, m_rightLidXStart = 0, m_lidLockXStart = 0;  // canvas units
};
