#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

class Button;
class TextLabel;

// Changes the shape of the knight's helm and the light of its lenses, whatever helm it wears. Holders of the monthly
// pass choose for nothing; others pay gold, and leave the shape to chance.
class UIHelmetSettingsSwitcher final : public Component {
public:
    static constexpr std::string_view c_orangeHelmetColourKey = "ORANGE";
    static constexpr std::string_view c_blueHelmetColourKey = "BLUE";
    static constexpr std::string_view c_greenHelmetColourKey = "GREEN";
    static constexpr std::string_view c_purpleHelmetColourKey = "PURPLE";
    static constexpr std::string_view c_unlockdeflensID = "color_lens_";  // and the colour in small letters
    static constexpr std::string_view c_randomHelmetID = "random_helmet_style";

    static void Describe(Fields<UIHelmetSettingsSwitcher>& f);

    void CycleHelmet();
    void ResetHelmetStyle();
    void PurchaseRandomHelmetStyle();
    void SetHelmetEyeColour(std::string_view colour);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    int FindStyle(std::string_view helmID) const;  // 0 for one that is not listed
    void Refresh();
    void ShowStyle();
    bool CanBuyStyle() const;  // not while a livery's helm would hide it
    std::vector<int> GetDrawableStyles() const;
    void CycleRandomHelmet();
    int GetRandomHelmetIndexUnique() const;
    static void UpdateColourAndRefresh(const std::string& colour);

    std::vector<std::string> m_helmetIDList;  // as the dresser knows them; the first is the helm's own shape
    Ref<TextLabel> m_currentHelmetStyleText;
    Ref<Button> m_helmetSwitchButton, m_resetHelmetButton;
    Ref<Button> m_helmetLenseOrangeButton, m_helmetLenseBlueButton, m_helmetLenseGreenButton, m_helmetLensePurpleButton;

    int m_currentHelmetStyleIndex = 0;
    std::vector<Subscription> m_clicks;
};
