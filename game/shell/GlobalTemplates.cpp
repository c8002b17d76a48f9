#include "game/shell/GlobalTemplates.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRPoolManager.h"

void GlobalTemplateDef::Describe(Fields<GlobalTemplateDef>& f) {
    FIELD(Name);
    FIELD(Template);
    FIELD(UsePoolManager);
    FIELD(InitialPoolSize);
}

void GlobalTemplates::Describe(Fields<GlobalTemplates>& f) {
    f.Base<Component>();
    FIELD(TemplateList);
}

void GlobalTemplates::InitPools() {
    if (!s_Instance) return;
    for (const GlobalTemplateDef& def : s_Instance->TemplateList)
        if (def.Template && def.UsePoolManager && def.InitialPoolSize >= 0)
            ZRPoolManager::InitPool(*def.Template, def.InitialPoolSize);
}

const GlobalTemplateDef* GlobalTemplates::Find(std::string_view name) const {
    const auto found = std::ranges::find(TemplateList, name, &GlobalTemplateDef::Name);
    return found == TemplateList.end() ? nullptr : &*found;
}

SceneObject* GlobalTemplates::FindByName(std::string_view name) {
    const GlobalTemplateDef* def = s_Instance ? s_Instance->Find(name) : nullptr;
    return def ? def->Template.Get() : nullptr;
}

SceneObject* GlobalTemplates::Instantiate(std::string_view name, Vec3 position, Quat rotation) {
    const SceneObject* source = FindByName(name);
    if (!source) return nullptr;
    if (!s_Instance->Find(name)->UsePoolManager) return &source->Copy({.position = position, .rotation = rotation});

    SceneObject& instance = ZRPoolManager::AllocFromPool(*source);
    instance.SetLocalRotation(rotation);
    instance.SetLocalPosition(position);
    return &instance;
}
