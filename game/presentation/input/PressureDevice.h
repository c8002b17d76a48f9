#pragma once

enum class DeviceTypes {
    Other,
    A3DTouchDevice,  // a phone whose screen feels pressure
    PencilDevice,    // a tablet with a stylus that does
};

// What the device knows of the current touch. This one knows nothing, as a desktop feels no pressure.
class PressureDevice {
public:
    virtual ~PressureDevice() = default;

    virtual DeviceTypes DeviceType() const { return DeviceTypes::Other; }
    virtual bool ForceTouchSupportedAndEnabled() const { return false; }
    virtual float LatestMaxTouchForce() const { return 0; }
    virtual bool LastTouchWasPencil() const { return false; }
};
