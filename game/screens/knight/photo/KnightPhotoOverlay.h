#pragma once

#include "engine/scene/Component.h"

class TextLabel;

// What is printed on a photo of the knight: its name and level, its gear score, and the marks of running contests.
class KnightPhotoOverlay final : public Component {
public:
    static void Describe(Fields<KnightPhotoOverlay>& f);

    void Setup(int width, int height);  // pixels of the photo

private:
    Ref<TextLabel> m_knightName, m_knightLevel, m_knightGearRating;
    Ref<Camera> m_overlayCamera;
};
