#pragma once

#include <memory>
#include <vector>

#include "game/ui/dialogs/ZRUIDialogBase.h"

class Image;
class Sprite;
class TextLabel;

// Explains one of the benefits of a VIP.
class UIDialog_VIPBenefit final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_VIPBenefit>& f);

    void SetUp(int benefitIndex);  // from 0

private:
    Ref<TextLabel> m_titleText, m_descriptionText;
    std::vector<std::shared_ptr<Sprite>> m_sprites;  // one for each benefit
    Ref<Image> m_icon;
};
