/*
 * Describes one environment by strings and an index that have no setters, and by a flag that
 * others set and clear to mark it as in use. The string getters return references into the object,
 * so these last no longer than it does.
 */
#pragma once

#include <string>

namespace pugi {
// Naming the type is enough for a parameter, which spares includers the pugixml header.
class xml_node;
}

// A landscape in which patrols and events can be set.
class GameDataPatrolEnvironment {
public:
    GameDataPatrolEnvironment(pugi::xml_node element, int index);
    GameDataPatrolEnvironment(std::string id, std::string scene, std::string loadingImage, std::string longDesc,
                              std::string shortDesc, int index);

    const std::string& GetEnvID() const { return m_environmentID; }  // "RS"
    const std::string& GetEnvScene() const { return m_environmentScene; }
    const std::string& GetLoadingImage() const { return m_loadingImage; }
    const std::string& GetLongDesc() const { return m_longDesc; }
    const std::string& GetShortDesc() const { return m_shortDesc; }
    const std::string& GetPostFXConfigID() const { return m_postFX; }
    int GetIndex() const { return m_index; }

    // Whether a patrol slot is set in it.
    bool GetUsed() const { return m_used; }
    void SetUsed() { m_used = true; }
    void ClearUsed() { m_used = false; }

private:
    std::string m_environmentID;
    std::string m_environmentScene;
    std::string m_loadingImage;
    std::string m_longDesc;
    std::string m_shortDesc;
    std::string m_postFX;
    int m_index;
    bool m_used = false;
};
