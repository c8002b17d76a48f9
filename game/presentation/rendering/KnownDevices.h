#pragma once

#include <string_view>

#include "game/presentation/rendering/PerformanceManager.h"

struct DeviceFacts;

// What a kind of device can bear.
struct AndroidGPUSettings {
    std::string_view m_id;  // a graphics processor's name or a piece of a model's, in any letter case
    EUserVisualQualityLevels m_quality;
    int m_maxNativeXRes;  // the widest screen that it draws at full resolution; 0: none that is wide
};

// By the tables of handheld and of desktop devices, or else by its processor's cores.
AndroidGPUSettings RateDevice(const DeviceFacts& device);
