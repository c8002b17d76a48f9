#include "game/shell/widgets/CommentEntry.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextField.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"

namespace comment_entry {
struct Typed {
    std::string m_comment;
};
}  // namespace comment_entry

void CommentEntry::Describe(Fields<CommentEntry>& f) {
    f.Base<Component>();
    FIELD(m_placeholder);
    FIELD(m_placeholderStringId);
    OPERATION(UpdateComment);
}

const std::string& CommentEntry::GetComment() { return PerRun<comment_entry::Typed>().m_comment; }
void CommentEntry::UpdateComment(const std::string& text) { PerRun<comment_entry::Typed>().m_comment = text; }

void CommentEntry::OnEnabled() {
    UpdateComment("");
    if (TextField* field = Object().Get<TextField>()) field->SetText("");
    if (m_placeholder) m_placeholder->SetText(GameText::Get(m_placeholderStringId));
}
