#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;
class Image;
class RewardInstance;
class TextLabel;

// A place for an item that is to be won. It shows only what its scene has put there.
class UIItemRewardDisplay final : public Component {
public:
    static void Describe(Fields<UIItemRewardDisplay>& f);

    void ShowItem(const RewardInstance&, bool /*greyedOut*/) {}

private:
    Ref<CanvasGroup> m_canvasGroup;
    Ref<TextLabel> m_nameLabel, m_infoLabel;
    Ref<Image> m_icon, m_iconFrame;
};
