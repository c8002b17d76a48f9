/*
 * Declares what the game can ask about input, as an interface without state, so that the source of
 * the answers can be swapped.
 */
#pragma once

#include "engine/core/EnumNames.h"

enum class InputMethod { Default, Touch, Mouse, Stylus };
ENUM_NAMES(InputMethod, Default, Touch, Mouse, Stylus);

// True comes first and has the value 0, so compare with the enumerators and do not cast to bool.
enum class MaybeBool { True, False, Unknown };

// Which kinds of input the device has, and which the player is using.
class IControlsState {
public:
    // ControlsManager deletes its state through a pointer to this base.
    virtual ~IControlsState() = default;

    virtual InputMethod CurrentInputMethod() const = 0;
    virtual bool TouchSupported() const = 0;
    virtual bool TouchInUse() const = 0;
    virtual bool TouchPressureActive() const = 0;
    virtual bool ZoomIsAvailable() const = 0;
    virtual bool MouseKeyboardSupported() const = 0;
    virtual bool MousePresent() const = 0;
    virtual bool MouseInUse() const = 0;
    virtual bool VirtualMouseRequired() const = 0;
    virtual MaybeBool KeyboardPresent() const = 0;
    virtual bool StylusSupported() const = 0;
    virtual bool StylusInUse() const = 0;
    virtual MaybeBool StylusPresent() const = 0;
};
