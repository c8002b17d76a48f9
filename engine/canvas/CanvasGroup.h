#pragma once

#include "engine/scene/Component.h"

// Fades, locks or lets the pointer through everything at and below its object.
class CanvasGroup final : public Component {
public:
    static void Describe(Fields<CanvasGroup>& f);

    // What all the groups at and above an object come to.
    static float AlphaOf(const SceneObject& object);
    static bool AllowsInteraction(const SceneObject& object);
    static bool AllowsPointer(const SceneObject& object);

    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha);  // clamped to 0 to 1
    void SetInteractable(bool interactable) { m_interactable = interactable; }
    void SetBlocksPointer(bool blocks) { m_blocksPointer = blocks; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override;

private:
    float m_alpha = 1;
    bool m_interactable = true;
    bool m_blocksPointer = true;
};
