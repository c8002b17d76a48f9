#pragma once

#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"

class TextLabel;
class ZRUIScreenButton;

// Keeps a button locked until the campaign opens what lies behind it. Its tip tells with which mission that will be.
class UIFeatureLock final : public Component {
public:
    static void Describe(Fields<UIFeatureLock>& f);

    void OnEnabled() override;
    void OnFrame(float dt) override;

private:
    Ref<ZRUIScreenButton> m_button;
    Ref<TextLabel> m_tip;
    FeatureAccess m_feature = FeatureAccess::Wargear;
};
