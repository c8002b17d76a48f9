#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"

class AttackableObject;
class AttackableObjectReference;
class CanvasGroup;
class Image;
class TextLabel;

// The name, level, faction and health of the enemy that the walker has hurt most of late.
class HUDEnemyHealthBar final : public Component {
public:
    static constexpr float k_fBarFillMin = 0.045f;
    static constexpr float k_fBarFillMax = 0.985f;

    static void Describe(Fields<HUDEnemyHealthBar>& f);
    static std::string NameOf(const AttackableObject& unit);  // to be put last into a text with tags

    void Process();
    void Reset();

    void OnLoaded() override { Reset(); }

private:
    void Follow(const std::shared_ptr<AttackableObjectReference>& enemy);

    Ref<Image> m_barFill;
    Ref<TextLabel> m_barLabel;
    Ref<CanvasGroup> m_barRoot;
    Ref<Image> m_iconUlvek, m_iconZovov, m_iconNeutral;

    std::shared_ptr<AttackableObjectReference> m_EnemyForHealthBar;  // none while it fades out
    float m_fade = 0;
};
