#include "engine/scene/SceneBuilder.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldReader.h"
#include "engine/scene/Layers.h"
#include "engine/scene/ObjectCopier.h"
#include "engine/scene/StandIns.h"
#include "engine/scene/Template.h"

namespace {

constexpr std::string_view kRectClass = "UIRect";
constexpr std::string_view kRectShorthand = "place";

bool IsObjectElement(std::string_view name) { return name == "object" || name == "template" || name == "change"; }

// Down to where another layer was chosen.
void SpreadLayer(SceneObject& object, int layer) {
    for (SceneObject* child : object.Children())
        if (child->Layer() == object.Layer()) SpreadLayer(*child, layer);
    object.SetLayer(layer);
}

Component* FindNthComponent(const SceneObject& object, const ClassInfo& info, int index) {
    for (Component* component : object.Components())
        if (component->Class().IsA(info.id) && index-- == 0) return component;
    return nullptr;
}

template <class T, class Set>
void ApplyValue(const XmlFile& file, pugi::xml_attribute attribute, SceneObject& object, Set set) {
    T value{};
    if (!ParseValue(attribute.value(), value)) return file.SlipUnreadable(attribute);
    (object.*set)(value);
}

// The text of the variant that a <rebuild> names, as if it had been written for the other base.
std::unique_ptr<XmlFile> ReadOnOtherBase(const XmlFile& order) {
    const pugi::xml_node rebuild = order.Root();
    order.SlipUnknownAttributes(rebuild, {"src", "on", "name"});
    if (rebuild.first_child()) order.Slip(rebuild, "a <rebuild> holds nothing: make a variant of it");
    const char* path = rebuild.attribute("src").value();
    const std::optional<AssetFile> file = Assets::FindFile(path, ".template");
    std::unique_ptr<XmlFile> variant = file ? file->ReadXml() : nullptr;
    if (!variant || variant->Root().name() != std::string_view("template")) {
        order.Slip(rebuild, fmt::format("no such variant: {}", path));
        return nullptr;
    }
    pugi::xml_node root = variant->Root();
    root.attribute("src").set_value(rebuild.attribute("on").value());
    root.remove_attribute("name");
    if (const pugi::xml_attribute name = rebuild.attribute("name")) root.append_copy(name);
    return variant;
}

}  // namespace

SceneBuilder::SceneBuilder(const XmlFile& file, Scene& scene) : m_file(file), m_scene(scene) {
    const pugi::xml_node root = file.Root();
    if (scene.GetState() == Scene::State::Template) {
        m_objects.push_back({root, nullptr});
        return;
    }
    m_top.scene = &scene;
    if (root.name() != std::string_view("scene")) {
        file.Slip(root, "a scene file begins with <scene>");
        return;
    }
    for (pugi::xml_node child = root.last_child(); child; child = child.previous_sibling())
        m_objects.push_back({child, nullptr});
}

std::shared_ptr<Asset> SceneBuilder::LoadTemplate(const AssetFile& file) {
    std::unique_ptr<XmlFile> xml = file.ReadXml();
    if (!xml) return nullptr;
    if (xml->Root().name() == std::string_view("rebuild")) xml = ReadOnOtherBase(*xml);
    if (!xml) return nullptr;
    const auto made = std::make_shared<Template>();
    made->m_complete = false;
    SceneBuilder builder(*xml, made->m_scene);
    while (!builder.m_objects.empty()) builder.Advance(1);
    if (made->m_scene.Roots().empty()) return nullptr;

    Assets::Publish(file, made);  // its fields may lead to templates that refer back to it
    if (!xml->Root().attribute("name")) made->Root().SetName(made->AssetName());
    builder.m_top.root = &made->Root();
    builder.Finish();
    made->m_complete = true;
    return made;
}

bool SceneBuilder::Advance(size_t elements) {
    for (; elements > 0 && !m_objects.empty(); --elements, ++m_objectsBuilt) {
        const PendingObject next = m_objects.back();
        m_objects.pop_back();
        BuildObject(next);
    }
    for (; elements > 0 && m_fieldsRead < m_fields.size(); --elements) ReadFields(m_fields[m_fieldsRead++]);
    if (!m_objects.empty() || m_fieldsRead < m_fields.size()) return false;
    CheckRequiredFields();
    return true;
}

void SceneBuilder::Finish() { Advance(SIZE_MAX); }

float SceneBuilder::Progress() const {
    // How many objects are still to come is not known, so the first half only approaches its end.
    constexpr float kUsualObjectCount = 1000;
    if (!m_objects.empty()) return 0.5f * m_objectsBuilt / (m_objectsBuilt + kUsualObjectCount);
    return m_fields.empty() ? 1 : 0.5f + 0.5f * m_fieldsRead / m_fields.size();
}

void SceneBuilder::BuildObject(const PendingObject& pending) {
    const pugi::xml_node element = pending.element;
    const std::string_view kind = element.name();
    if (kind == "change" && pending.parent) {
        const char* path = element.attribute("path").value();
        const ScenePath target = ScenePath::Follow(path, pending.parent, nullptr);
        if (target.object && target.object->IsWithin(*pending.parent)) return Fill(*target.object, element, true);
        return m_file.Slip(element,
                           fmt::format("path = \"{}\": {}", path, target.object ? "it leads outside" : target.problem));
    }
    if (kind != "object" && kind != "template") return m_file.Slip(element, "<object> or <template> was expected here");

    SceneObject& object = kind == "object" ? CreateObject(pending.parent) : Instantiate(pending);
    object.SetAuthoredAt(m_file.PlaceOf(element));
    Fill(object, element, kind == "template");
}

SceneObject& SceneBuilder::CreateObject(SceneObject* parent) {
    return parent ? SceneObject::Create({}, parent) : m_scene.CreateRoot({});
}

// An empty object stands in for a template that cannot be had, so that one slip does not bring many.
SceneObject& SceneBuilder::Instantiate(const PendingObject& pending) {
    const char* path = pending.element.attribute("src").value();
    const auto source = Assets::Load<Template>(path);
    if (!source || !source->m_complete) {
        m_file.Slip(pending.element, source ? fmt::format("template {} is used while it is being read", path)
                                            : fmt::format("no such template: {}", path));
        return CreateObject(pending.parent);
    }
    SceneObject& copy = ObjectCopier::CopyTree(source->Root());
    copy.Link(pending.parent, pending.parent ? nullptr : &m_scene);
    if (!pending.parent) return copy;
    if (copy.Layer() == 0) SpreadLayer(copy, pending.parent->Layer());
    if (pending.parent->IsStatic()) copy.SetStatic(true);
    return copy;
}

void SceneBuilder::Fill(SceneObject& object, pugi::xml_node element, bool isChange) {
    for (pugi::xml_attribute attribute : element.attributes()) ApplyAttribute(object, attribute, isChange);

    const size_t firstChild = m_objects.size();
    for (pugi::xml_node child : element) {
        if (child.type() != pugi::node_element) {
            m_file.Slip(child, fmt::format("stray text in {}", object.Name()));
        } else if (IsObjectElement(child.name())) {
            m_objects.push_back({child, &object});
        } else {
            ApplyComponent(object, child, isChange);
        }
    }
    std::reverse(m_objects.begin() + firstChild, m_objects.end());
}

void SceneBuilder::ApplyAttribute(SceneObject& object, pugi::xml_attribute attribute, bool isChange) {
    const std::string_view name = attribute.name();
    if (name == "name") return object.SetName(attribute.value());
    if (name == "position") return ApplyValue<Vec3>(m_file, attribute, object, &SceneObject::SetLocalPosition);
    if (name == "rotation") return ApplyValue<Quat>(m_file, attribute, object, &SceneObject::SetLocalRotation);
    if (name == "scale") return ApplyValue<Vec3>(m_file, attribute, object, &SceneObject::SetLocalScale);
    if (name == "active") return ApplyValue<bool>(m_file, attribute, object, &SceneObject::SetActive);
    if (name == "static") return ApplyValue<bool>(m_file, attribute, object, &SceneObject::SetStatic);
    if (name == "tag") return object.SetTag(attribute.value());
    if (name == "layer") {
        if (const std::optional<int> layer = Layers::Find(attribute.value())) return SpreadLayer(object, *layer);
        return m_file.Slip(attribute, fmt::format("no such layer: {}", attribute.value()));
    }
    if (const ClassInfo* rectClass = name == "rect" ? ClassRegistry::Find(kRectClass) : nullptr) {
        Component* rect = FindNthComponent(object, *rectClass, 0);
        return m_fields.push_back({.component = rect ? rect : &object.Attach(*rectClass), .rect = attribute});
    }
    if (!isChange || (name != "src" && name != "path"))
        m_file.Slip(attribute, fmt::format("an object has no attribute {}", name));
}

void SceneBuilder::ApplyComponent(SceneObject& object, pugi::xml_node element, bool isChange) {
    const ClassInfo* info = ClassRegistry::Find(element.name());
    if (!info || !info->IsA(kClassId<Component>))
        return m_file.Slip(element, fmt::format("no such class: {}", element.name()));

    // In a template's instance, an element changes the component that is there; and no object has two rectangles.
    const bool changes = isChange || info->name == kRectClass;
    Component* component = changes ? FindNthComponent(object, *info, m_file.Attribute(element, "nth", 1) - 1) : nullptr;
    if (!component && !info->create) return m_file.Slip(element, fmt::format("{} is only a base class", info->name));
    if (!component && isChange && !element.attribute("nth")) component = SpecialiseComponent(object, *info);
    if (!component) component = &object.Attach(*info);
    if (element.attribute("enabled")) component->SetEnabled(m_file.Attribute(element, "enabled", true));
    m_fields.push_back({component, element});
}

// None when the object has no component of one of that class's bases.
Component* SceneBuilder::SpecialiseComponent(SceneObject& object, const ClassInfo& subclass) {
    const auto& components = object.Components();
    const auto general =
        std::ranges::find_if(components, [&](Component* one) { return subclass.IsA(one->Class().id); });
    if (general == components.end()) return nullptr;

    Component* replaced = *general;
    std::vector<PendingFields*> waiting;
    for (PendingFields& pending : m_fields)
        if (pending.component == replaced) waiting.push_back(&pending);
    Component& special = ObjectCopier::Specialise(*replaced, subclass);
    for (PendingFields* pending : waiting) pending->component = &special;
    return &special;
}

void SceneBuilder::ReadFields(const PendingFields& pending) {
    Component& component = *pending.component;
    FieldReader reader(m_file, &component.Object(), &m_top);
    if (pending.rect)
        return reader.ReadAttribute(pending.rect, kRectShorthand, component.WholeObject(), component.Class());
    reader.Read(pending.element, component.WholeObject(), component.Class(), {"enabled", "nth"});
}

// What came from a template and was not changed here has been checked with that template.
void SceneBuilder::CheckRequiredFields() {
    for (const PendingFields& pending : m_fields) {
        if (pending.rect) continue;
        for (std::string_view field : StandIns::SupplyTo(*pending.component))
            m_file.Slip(pending.element, fmt::format("{} needs {}", pending.component->Class().name, field));
    }
}
