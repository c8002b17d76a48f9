#pragma once

#include <string_view>

#include "engine/scene/Component.h"

// The root of the scene "Global", which holds what lasts the whole run.
class GlobalScene final : public Component {
public:
    static constexpr std::string_view kSceneName = "Global";

    static void Describe(Fields<GlobalScene>& f);
    static bool Exists() { return s_instance != nullptr; }

    void OnCreated() override;
    void OnApplicationPaused() override { SaveBeforeLeaving(); }  // in the background it may be ended without a word
    void OnApplicationQuitting() override { SaveBeforeLeaving(); }

private:
    static void SaveBeforeLeaving();

    static inline Ref<GlobalScene> s_instance;
};
