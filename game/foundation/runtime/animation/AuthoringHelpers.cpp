/*
 * Registers the fields that pair scene objects with templates, and gives build steps two helpers,
 * one that searches a file for an identifying text and one that writes lines.
 */
#include "game/foundation/runtime/animation/AuthoringHelpers.h"

#include <fstream>

#include "engine/data/Fields.h"

void ZRTemplateToUpdate::Describe(Fields<ZRTemplateToUpdate>& f) {
    FIELD(m_srcObject);
    FIELD(m_targetTemplate);
}

void ZRTemplateUpdater::Describe(Fields<ZRTemplateUpdater>& f) {
    f.Base<Component>();
    FIELD(m_templateList);
}

void ZRPostProcessorHelper::InsertSnippet(std::ostream& writer, const std::vector<std::string>& lines) {
    for (const std::string& line : lines) writer << line << '\n';
}

// A file that cannot be opened gives no lines, so it counts as lacking the text.
bool ZRPostProcessorHelper::IsSnippetFound(const std::string& filename, std::string_view snippetIdent) {
    std::ifstream file(filename);
    for (std::string line; std::getline(file, line);)
        if (line.find(snippetIdent) != line.npos) return true;
    return false;
}
