#include "engine/canvas/CanvasGroup.h"

#include <utility>

#include "engine/canvas/CanvasBatcher.h"
#include "engine/data/Fields.h"

namespace {

template <class Visit>
void ForEachGroupOver(const SceneObject& object, Visit visit) {
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        const CanvasGroup* group = at->Get<CanvasGroup>();
        if (group && group->IsEnabled()) visit(*group);
    }
}

}  // namespace

void CanvasGroup::Describe(Fields<CanvasGroup>& f) {
    f.Base<Component>();
    f.Field("alpha", &CanvasGroup::m_alpha);
    f.Field("interactable", &CanvasGroup::m_interactable);
    f.Field("blocksPointer", &CanvasGroup::m_blocksPointer);
    OPERATION(SetAlpha);
    OPERATION(SetInteractable);
    OPERATION(SetBlocksPointer);
}

float CanvasGroup::AlphaOf(const SceneObject& object) {
    float alpha = 1;
    ForEachGroupOver(object, [&](const CanvasGroup& group) { alpha *= group.m_alpha; });
    return alpha;
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
    bool allows = true;
    ForEachGroupOver(object, [&](const CanvasGroup& group) { allows &= group.m_interactable; });
    return allows;
}

bool CanvasGroup::AllowsPointer(const SceneObject& object) {
    bool allows = true;
    ForEachGroupOver(object, [&](const CanvasGroup& group) { allows &= group.m_blocksPointer; });
    return allows;
}

void CanvasGroup::SetAlpha(float alpha) {
    alpha = Math::Clamp01(alpha);
    if (std::exchange(m_alpha, alpha) != alpha) CanvasBatcher::MarkTreeChanged(Object());
}

void CanvasGroup::OnEnabled() { CanvasBatcher::MarkTreeChanged(Object()); }

void CanvasGroup::OnDisabled() { CanvasBatcher::MarkTreeChanged(Object()); }

void CanvasGroup::OnFieldsWritten() { CanvasBatcher::MarkTreeChanged(Object()); }
