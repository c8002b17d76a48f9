/*
 * Rates a device by the first match in a chain of tables, ending with a guess from its core count.
 * Named handheld hardware comes first, then software renderers, graphics cards and built-in
 * graphics. Because the first match wins, narrow names must stand before the broader ones that
 * contain them.
 */
#include "game/presentation/rendering/KnownDevices.h"

#include "engine/platform/Device.h"
#include "game/foundation/runtime/ZRExtensionMethods.h"

AndroidGPUSettings RateDevice(const DeviceFacts& device) {
    using enum EUserVisualQualityLevels;
    static constexpr AndroidGPUSettings s_knownAndroidGPUs[] = {
        {"emulated gpu running opengl es 2.0", SuperHigh, 9999},
        {"Samsung SM-G920", SuperHigh, 0},
        {"SAMSUNG-SM-G920", SuperHigh, 0},
        {"Mali-T760", Medium, 0},
        {"PowerVR Rogue G6430", High, 1920},
        {"Adreno (TM) 430", SuperHigh, 1920},
        {"Adreno (TM) 420", SuperHigh, 1920},
        {"Adreno (TM) 418", High, 1920},
        {"Adreno (TM) 330", High, 0},
        {"Adreno (TM) 320", Medium, 0},
        {"Adreno (TM) 510", Medium, 0},
        {"Adreno (TM) 305", Low, 0},
        {"Adreno (TM) 306", Low, 0},
        {"Intel(R) HD Graphics for BayTrail", Medium, 0},
        {"NVIDIA Tegra 3", Low, 1280},
    };
    // Desktop drivers add versions and code names, so these are pieces of the name.
    static constexpr std::string_view kSoftwareRenderers[] = {"llvmpipe", "softpipe", "swrast", "SwiftShader"};
    // "Radeon RX" has to be found here, before the plain "Radeon" of the built-in table can claim
    // it.
    static constexpr AndroidGPUSettings kGraphicsCards[] = {
        {"GeForce", SuperHigh, 3840},
        {"Quadro", SuperHigh, 3840},
        {"Radeon RX", SuperHigh, 3840},
        {"NVIDIA", SuperHigh, 2560},
    };
    // These may be part of the processor, and are then only as good as it is.
    static constexpr AndroidGPUSettings kBuiltInGraphics[] = {
        {"Radeon", SuperHigh, 2560},
        {"AMD", SuperHigh, 1920},
        {"Intel(R) HD", High, 1920},
        {"Intel", SuperHigh, 1920},
    };
    constexpr int kUsualCores = 4;

    const auto has = [](std::string_view text, std::string_view piece) {
        return StringExtensionMethods::Contains(text, piece, StringComparison::OrdinalIgnoreCase);
    };
    const std::string_view graphics = device.graphicsName;
    // Equal length plus containment means the whole graphics name must match, apart from letter
    // case. A model needs only to contain the entry.
    for (const AndroidGPUSettings& known : s_knownAndroidGPUs)
        if ((graphics.size() == known.m_id.size() && has(graphics, known.m_id)) || has(device.model, known.m_id))
            return known;

    const int cores = device.processorCount;
    for (std::string_view renderer : kSoftwareRenderers)
        if (has(graphics, renderer)) return {renderer, cores > kUsualCores ? Medium : Low, 0};
    for (const AndroidGPUSettings& known : kGraphicsCards)
        if (has(graphics, known.m_id)) return known;
    // An "Intel" name with 8 cores gets SuperHigh up to 1920 pixels; with 4 cores it falls through
    // to Medium and 0.
    for (const AndroidGPUSettings& known : kBuiltInGraphics)
        if (cores > kUsualCores && has(graphics, known.m_id)) return known;
    return {{}, cores < kUsualCores ? Low : cores > kUsualCores ? High : Medium, 0};
}
