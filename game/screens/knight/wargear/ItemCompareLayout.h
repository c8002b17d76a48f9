#pragma once

#include <functional>
#include <optional>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class UIRect;
class WargearItemInfoPanel;

// Moves the panels that compare an item with the worn one. The new one slides out of its row in the list; when it is
// put on, the old one flies off and the new one takes its place. What is asked for during a move waits for its end.
class ItemCompareLayout final : public Component {
public:
    using VoidCallback = std::function<void()>;

    static void Describe(Fields<ItemCompareLayout>& f);

    void RevealComparison(Vec3 rowPosition);  // world positions
    void HideComparison(Vec3 rowPosition);
    void EquipComparedItem(VoidCallback onDone);
    void RepositionEquippedStatPanel();

    float GetProgress() const { return m_progress; }  // 0 hidden to 1 shown

    void OnCreated() override;
    void OnFirstFrame() override { DrawSlide(); }
    void OnFrame(float dt) override;
    void OnDisabled() override;

private:
    struct Queued {
        bool show;  // or else hide
        Vec2 position;
    };

    Vec2 ToPanelSpace(Vec3 worldPosition) const;
    void StartSlideIn(Vec2 from);
    void StartSlideOut(Vec2 to);
    void StartSlide(float direction, Vec2 rowPosition);
    void StartEquip();
    void StepSlide();
    void EndEquip();
    void DrawSlide();
    void DrawEquip();
    Vec2 Eased(Vec2 from, Vec2 to) const;
    void ShowFade(float alpha);  // and the button
    void HideFade();
    void SetComparisonLive(bool live);
    float EquippedTopFor(const UIRect& panel) const;
    float ParentBottom() const;  // another one after the window has changed

    Ref<WargearItemInfoPanel> m_equippedItemInfo, m_comparingItemInfo;
    Ref<CanvasGroup> m_backgroundFade;
    Ref<CanvasGroup> m_equipButton;
    float m_slideDuration = 0.3f;  // seconds
    Curve m_slideCurveX = Curve::EaseInOut(0, 0, 1, 1);
    Curve m_slideCurveY = Curve::EaseInOut(0, 0, 1, 1);
    Vec2 m_equippedDestination;  // both in the space of the panels' parent
    Vec2 m_comparingDestination;
    Vec2 m_rowOffset;              // from a row of the list to where its panel comes from
    float m_equipDuration = 0.3f;  // seconds

    Ref<UIRect> m_equippedRect, m_comparingRect;
    Ref<CanvasGroup> m_comparingGroup;
    float m_equippedBottom = 0;  // over that of the panels' parent
    Vec2 m_equippedTop;
    Vec2 m_comparingStart;

    bool m_isSliding = false;
    bool m_isEquipping = false;
    float m_direction = 1;  // 1 in, -1 out
    float m_progress = 0;
    double m_startTime = 0;
    std::optional<Queued> m_queuedSlide;
    bool m_isEquipQueued = false;
    VoidCallback m_onEquipped;
};
