#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class XmlFile;
class ZRXmlResource;

// An ".xml" asset of resources of any classes:
//
//     <ZRXmlResourceContainer>
//         <CoreValues ResourceName="CoreValues" Type="CoreValues"> ...its fields... </CoreValues>
//     </ZRXmlResourceContainer>
class ZRXmlResourceContainer {
public:
    // Registers the file's resources with ZRXmlResources, skipping names that are taken. False, silently, when there is
    // no such file. The first resource with a slip is reported and ends the load, also with false; those before it
    // stay.
    static bool Load(std::string_view fileName);
    static bool ReadXml(const XmlFile& file);

    // For tools that write such files.
    void AddResource(std::shared_ptr<const ZRXmlResource> resource) { m_resourceList.push_back(std::move(resource)); }
    void Clear() { m_resourceList.clear(); }
    std::string WriteXml() const;
    bool Save(const std::string& path) const;

private:
    std::vector<std::shared_ptr<const ZRXmlResource>> m_resourceList;
};
