#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

// A tree of objects to make copies of. Its objects are real and can be asked, but never run. A ".template" file holds
// one <object>, or one <template> that it is a variant of. A Ref field reaches one as "@ui/Button".
class Template final : public Asset {
public:
    using AssetKind = Template;

    Template() : m_scene("", Scene::State::Template) {}
    // With an empty root, for a loader that builds the tree by code.
    explicit Template(std::string rootName) : Template() { m_scene.CreateRoot(std::move(rootName)); }

    static SceneObject* Find(std::string_view path);  // the root of that template

    SceneObject& Root() const { return *m_scene.Roots().front(); }
    SceneObject& Copy() const { return Root().Copy(); }

private:
    friend class SceneBuilder;

    Scene m_scene;
    bool m_complete = true;
};
