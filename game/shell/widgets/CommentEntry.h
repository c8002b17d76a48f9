#pragma once

#include <string>

#include "engine/scene/Component.h"

class TextLabel;

// The field into which the player types the caption of a photograph.
class CommentEntry final : public Component {
public:
    static void Describe(Fields<CommentEntry>& f);
    static const std::string& GetComment();  // empty each time that the field is shown anew

    void UpdateComment(const std::string& text);

    void OnEnabled() override;

private:
    Ref<TextLabel> m_placeholder;
    std::string m_placeholderStringId;
};
