/*
 * Loads resources from XML into ZRXmlResources and writes a list of them back in the same form.
 * Load picks the text, a downloaded copy before the packaged one, ReadXml walks the children of
 * the root, and ReadResource builds each object through the ClassRegistry. Reading is static and
 * leaves m_resourceList alone; that list feeds only WriteXml and Save.
 */
#include "game/foundation/data/ZRXmlResourceContainer.h"

#include <fmt/format.h>

#include <sstream>

#include "engine/core/Files.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldReader.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/online/facade/ServerFileLocalCacheManager.h"

namespace {

constexpr const char* kContainerRoot = "ZRXmlResourceContainer";

std::shared_ptr<ZRXmlResource> ReadResource(const XmlFile& file, pugi::xml_node element) {
    const std::string_view type = element.attribute("Type").value();
    const ClassInfo* info = ClassRegistry::Find(type);
    if (!info || !info->create || !info->IsA(kClassId<ZRXmlResource>)) {
        file.Slip(element, fmt::format("no such resource class: '{}'", type));
        return nullptr;
    }
    void* object = info->create();
    // The created address is that of the whole object, while the pointer needs its ZRXmlResource
    // part, so Cast steps from one to the other. The reader below goes on with the whole object,
    // which is what `info` describes. From here on the shared_ptr owns it, also when a slip makes
    // the result null.
    std::shared_ptr<ZRXmlResource> resource(static_cast<ZRXmlResource*>(info->Cast(object, kClassId<ZRXmlResource>)));
    FieldReader reader(file);
    reader.Read(element, object, *info, {"Type"});
    return reader.SlipCount() == 0 ? resource : nullptr;
}

}  // namespace

bool ZRXmlResourceContainer::Load(std::string_view fileName) {
    std::unique_ptr<XmlFile> file;
    if (auto downloaded = ServerFileLocalCacheManager::OpenCachedFileForResource(fileName)) {
        file = XmlFile::Parse(fileName, std::move(*downloaded));
    } else if (const auto packaged = Assets::Load<TextAsset>(fileName)) {
        file = XmlFile::Parse(packaged->fileName, packaged->text);
    }
    return file && ReadXml(*file);
}

bool ZRXmlResourceContainer::ReadXml(const XmlFile& file) {
    if (std::string_view(file.Root().name()) != kContainerRoot) {
        file.Slip(file.Root(), fmt::format("expected <{}>", kContainerRoot));
        return false;
    }
    ZRXmlResources& resources = ZRXmlResources::Instance();
    for (pugi::xml_node element : file.Root().children()) {
        if (element.type() != pugi::node_element) continue;
        const std::string_view name = element.attribute("ResourceName").value();
        if (name.empty()) {
            file.Slip(element, "a resource needs a ResourceName");
            return false;
        }
        // Tested before the element is read, so slips in a resource whose name is taken are not
        // noticed. The second of two equal names in one file is skipped in the same way.
        if (resources.Get(name)) continue;

        const std::shared_ptr<ZRXmlResource> resource = ReadResource(file, element);
        if (!resource) return false;
        // Runs before Add, so a PostLoad that looks in ZRXmlResources finds the resources earlier
        // in the file but not its own.
        resource->PostLoad();
        resources.Add(name, resource);
    }
    return true;
}

std::string ZRXmlResourceContainer::WriteXml() const {
    pugi::xml_document document;
    pugi::xml_node root = document.append_child(kContainerRoot);
    for (const auto& resource : m_resourceList) {
        const ClassInfo& info = resource->Class();
        pugi::xml_node element = root.append_child(info.name.c_str());
        element.append_attribute("Type") = info.name.c_str();
        // A dynamic_cast to void gives the address of the most derived object, which is the one
        // that fits the subclass's ClassInfo.
        WriteFields(element, dynamic_cast<const void*>(resource.get()), info);
    }
    std::ostringstream text;
    document.save(text, "  ");
    return text.str();
}

bool ZRXmlResourceContainer::Save(const std::string& path) const { return Files::Replace(path, WriteXml()); }
