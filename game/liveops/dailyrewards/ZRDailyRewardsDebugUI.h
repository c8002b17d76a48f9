#pragma once

#include "engine/scene/Component.h"

// The place of a developer overlay for the daily rewards. This build has none, so it removes itself.
class ZRDailyRewardsDebugUI final : public Component {
public:
    static void Describe(Fields<ZRDailyRewardsDebugUI>& f);
    static ZRDailyRewardsDebugUI* GetInstance() { return s_instance; }

    void ToggleVisible() {}
    void ShowOnBoot() {}

    void OnCreated() override;

private:
    static inline Ref<ZRDailyRewardsDebugUI> s_instance;
};
