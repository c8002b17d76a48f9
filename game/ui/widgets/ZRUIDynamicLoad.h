#pragma once

#include <string>

#include "engine/scene/Component.h"

// Holds a large picture in memory only while it is shown, in its object's image or raw image.
class ZRUIDynamicLoad : public Component {
public:
    static void Describe(Fields<ZRUIDynamicLoad>& f);
    void OnEnabled() override;
    void OnDisabled() override;

    std::string m_resourcePath;
};

// The same, for a picture named by a file's path: what follows "Resources/", less the extension.
class ZRUIDynamicLoadManual : public Component {
public:
    static void Describe(Fields<ZRUIDynamicLoadManual>& f);

    const std::string& FullPath() const { return m_fullPath; }
    void SetFullPath(std::string path) { m_fullPath = std::move(path); }
    std::string ResourcePath() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::string m_fullPath;
};
