/*
 * Builds a patrol environment either from one XML element, by reading its named values, or
 * straight from its strings, the first way going through the second.
 */
#include "game/gamedata/hub/GameDataPatrolEnvironment.h"

#include "game/foundation/data/XmlUtil.h"

GameDataPatrolEnvironment::GameDataPatrolEnvironment(pugi::xml_node element, int index)
    : GameDataPatrolEnvironment(XmlUtil::GetString(element, "EnvID"), XmlUtil::GetString(element, "Env"),
                                XmlUtil::GetString(element, "Image"), XmlUtil::GetString(element, "Desc"),
                                XmlUtil::GetString(element, "ShortDesc"), index) {
    // A constructor that delegates cannot also initialise members, so this is assigned in the
    // body; the other constructor leaves it empty.
    m_postFX = XmlUtil::GetString(element, "PostFX");
}

GameDataPatrolEnvironment::GameDataPatrolEnvironment(std::string id, std::string scene, std::string loadingImage,
                                                     std::string longDesc, std::string shortDesc, int index)
    : m_environmentID(std::move(id)),
      m_environmentScene(std::move(scene)),
      m_loadingImage(std::move(loadingImage)),
      m_longDesc(std::move(longDesc)),
      m_shortDesc(std::move(shortDesc)),
      m_index(index) {}
