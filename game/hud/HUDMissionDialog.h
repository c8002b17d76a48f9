#pragma once

#include <memory>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class HUDMissionDialogPopup;
class Sprite;

enum class EMissionDialogPosition { Left, Right, Bottom };
ENUM_NAMES(EMissionDialogPosition, Left, Right, Bottom);

enum class EMissionDialogPositionTimeToLive { Short, Medium, Long, None };  // None: until it is cleared
ENUM_NAMES(EMissionDialogPositionTimeToLive, Short, Medium, Long, None);

enum class EMissionDialogShowCondition { None, UnitIDStillAlive, PlayerZoomAvailable, PlayerZoomNotAvailable };
ENUM_NAMES(EMissionDialogShowCondition, None, UnitIDStillAlive, PlayerZoomAvailable, PlayerZoomNotAvailable);

// The radio: three places on the HUD at which a mission's script can have somebody speak.
class HUDMissionDialog final : public Component {
public:
    static constexpr float k_fShortTTL = 2, k_fMediumTTL = 4, k_fLongTTL = 6;  // seconds

    static void Describe(Fields<HUDMissionDialog>& f);
    static HUDMissionDialog* GetInstance() { return s_Instance; }
    static float GetTimeFromEnumDuration(EMissionDialogPositionTimeToLive duration);

    // Nobody speaks to a dead knight.
    void ShowDialog(EMissionDialogPosition position, std::shared_ptr<Sprite> portrait, std::string_view textID,
                    EMissionDialogPositionTimeToLive duration);
    void ClearDialogs();  // they slide out
    void Reset();         // they are gone at once

    void OnLoaded() override;

private:
    HUDMissionDialogPopup* PopupAt(EMissionDialogPosition position) const;

    static inline Ref<HUDMissionDialog> s_Instance;

    Ref<HUDMissionDialogPopup> m_LeftMissionDialog, m_RightMissionDialog, m_BottomMissionDialog;
};
