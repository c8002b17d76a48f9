#pragma once

#include <memory>
#include <vector>

#include "engine/data/ScenePath.h"
#include "engine/data/XmlFile.h"

class Asset;
class ClassInfo;
class Component;
struct AssetFile;

// Makes the objects of a scene or template file (docs/scenes.md), in as many slices as the caller likes. First all
// objects and components come into being, then their fields are read, so that a reference may point anywhere.
class SceneBuilder {
public:
    SceneBuilder(const XmlFile& file, Scene& scene);

    static std::shared_ptr<Asset> LoadTemplate(const AssetFile& file);

    // Works on that many elements at most. True when all is built.
    bool Advance(size_t elements);
    void Finish();
    float Progress() const;

private:
    struct PendingObject {
        pugi::xml_node element;
        SceneObject* parent;
    };
    struct PendingFields {
        Component* component;
        pugi::xml_node element;
        pugi::xml_attribute rect;  // in its place
    };

    void BuildObject(const PendingObject& pending);
    SceneObject& Instantiate(const PendingObject& pending);
    SceneObject& CreateObject(SceneObject* parent);
    void Fill(SceneObject& object, pugi::xml_node element, bool isChange);
    void ApplyAttribute(SceneObject& object, pugi::xml_attribute attribute, bool isChange);
    void ApplyComponent(SceneObject& object, pugi::xml_node element, bool isChange);
    Component* SpecialiseComponent(SceneObject& object, const ClassInfo& subclass);
    void ReadFields(const PendingFields& pending);
    void CheckRequiredFields();

    const XmlFile& m_file;
    Scene& m_scene;
    PathTop m_top;
    std::vector<PendingObject> m_objects;  // a stack: the next is last
    std::vector<PendingFields> m_fields;
    size_t m_objectsBuilt = 0;
    size_t m_fieldsRead = 0;
};
