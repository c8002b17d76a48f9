#pragma once

#include <string>

#include "game/foundation/data/XmlUtil.h"

// An attribute that the campaign document should not lack: its absence shows on the screen.
inline std::string RequiredCampaignText(pugi::xml_node element, const char* name) {
    return XmlUtil::GetString(element, name, "[MISSING]");
}
