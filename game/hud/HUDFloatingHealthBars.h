#pragma once

#include <vector>

#include "game/foundation/runtime/ZRPoolable.h"

class AttackableObjectReference;
class CanvasGroup;
class HUDFloatingHealthBars;
class Image;

// A small bar over one unit. It goes a second and a half after it was last asked for.
class HUDFloatingHealthBar final : public ZRPoolable {
public:
    static constexpr float k_fMinFill = 0.05f;
    static constexpr float k_fMaxFill = 0.95f;

    static void Describe(Fields<HUDFloatingHealthBar>& f);

    void Init(HUDFloatingHealthBars& parent, std::shared_ptr<AttackableObjectReference> unit);
    void ResetTimer();
    const std::shared_ptr<AttackableObjectReference>& GetAttackableRef() const { return m_attackableRef; }

    void OnEnabled() override { m_lifeTime = 0; }  // no bar comes back after a cutscene
    void OnLateFrame(float dt) override;

private:
    Ref<Image> m_barFill;
    Ref<CanvasGroup> m_canvasGroup;

    std::shared_ptr<AttackableObjectReference> m_attackableRef;
    Ref<HUDFloatingHealthBars> m_parent;
    float m_lifeTime = 0;  // seconds left
};

// The bars over the units that were hurt of late.
class HUDFloatingHealthBars final : public Component {
public:
    static void Describe(Fields<HUDFloatingHealthBars>& f);

    void ActivateBar(const std::shared_ptr<AttackableObjectReference>& unit);  // or renews the one that it has
    void RemoveBar(HUDFloatingHealthBar& bar);
    void Reset();

private:
    Ref<SceneObject> m_activeBarParent;
    Ref<HUDFloatingHealthBar> m_barTemplate;

    std::vector<Ref<HUDFloatingHealthBar>> m_bars;
};
