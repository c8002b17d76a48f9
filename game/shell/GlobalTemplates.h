#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

struct GlobalTemplateDef {
    static void Describe(Fields<GlobalTemplateDef>& f);

    std::string Name;
    Ref<SceneObject> Template;
    bool UsePoolManager = false;
    int InitialPoolSize = 0;
};

// Templates that any scene can make by name. Until the global scene has had a frame, none is listed.
class GlobalTemplates final : public Component {
public:
    static void Describe(Fields<GlobalTemplates>& f);

    static void InitPools();
    const GlobalTemplateDef* Find(std::string_view name) const;
    static SceneObject* FindByName(std::string_view name);
    static SceneObject* Instantiate(std::string_view name, Vec3 position, Quat rotation);

    void OnFirstFrame() override { s_Instance = this; }

private:
    static inline Ref<GlobalTemplates> s_Instance;

    std::vector<GlobalTemplateDef> TemplateList;
};
