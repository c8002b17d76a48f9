#pragma once

#include <optional>
#include <string>

#include "engine/core/Service.h"

// What is known of the machine. The defaults are the one on which every test runs.
struct DeviceFacts {
    std::string name = "Workbench";  // given by its user
    std::string model = "Desktop";
    std::string system = "Linux";  // with its version
    std::string processor = "Generic processor";
    int processorCount = 8;
    int memoryMegabytes = 8192;
    std::string graphicsName = "Generic graphics";
    std::string graphicsVendor = "Generic";
    int graphicsMemoryMegabytes = 0;  // 0: the driver does not tell
    int shaderLevel = 33;             // the shading language's version, times ten
    std::string language = "en";      // ISO 639
    std::string region = "GB";        // ISO 3166; may be empty
    float dotsPerInch = 96;
    std::optional<bool> networkReachable = true;  // none: the system is asked each time

    std::string Locale() const { return region.empty() ? language : language + "_" + region; }  // "zh_TW"
    void SetLocale(std::string_view locale);  // "zh_TW.UTF-8"; one that names no language changes nothing
};

class Device : public Service<Device> {
public:
    enum class Kind { Fixed, ThisMachine };

    explicit Device(Kind kind);

    // Tests write to it: `Device::Facts().processorCount = 2;`.
    static DeviceFacts& Facts() { return Instance().m_facts; }
    // Only that some interface is up, not that any server answers.
    static bool IsNetworkReachable();

    // Takes the facts of the display and of the drawing context that has just been made.
    void ReadGraphics();

private:
    Kind m_kind;
    DeviceFacts m_facts;
};
