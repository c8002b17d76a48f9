#pragma once

#include "engine/scene/Component.h"

class TextLabel;

// The player's level, and the knight's statistics in three columns.
class PlayerInfoPanel final : public Component {
public:
    static void Describe(Fields<PlayerInfoPanel>& f);

    void Show();
    void UpdateBounds() {}  // the frame stays as it is

private:
    Ref<SceneObject> Frame;
    Ref<TextLabel> Title;  // may be none
    Ref<TextLabel> ValuesLeft, ValuesCentre, ValuesRight;
};
