#pragma once

#include <iosfwd>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

struct ZRTemplateToUpdate {
    static void Describe(Fields<ZRTemplateToUpdate>& f);

    Ref<SceneObject> m_srcObject;
    Ref<SceneObject> m_targetTemplate;
};

// Tells authoring tools which objects of a scene are the masters of which templates. It does nothing in play.
class ZRTemplateUpdater : public Component {
public:
    static void Describe(Fields<ZRTemplateUpdater>& f);

    std::vector<ZRTemplateToUpdate> m_templateList;
};

// For steps of a build that add lines to a generated file, once.
namespace ZRPostProcessorHelper {
void InsertSnippet(std::ostream& writer, const std::vector<std::string>& lines);
bool IsSnippetFound(const std::string& filename, std::string_view snippetIdent);
}  // namespace ZRPostProcessorHelper
