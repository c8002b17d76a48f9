#include "engine/platform/Device.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <fstream>

#include "engine/core/Strings.h"

namespace {

// What follows `key` on the first line of a system file that begins with it.
std::string SystemValue(const char* path, std::string_view key, std::string fallback) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        const size_t first = line.find_first_not_of(" \t:=\"", key.size());
        if (!line.starts_with(key) || first == std::string::npos) continue;
        return line.substr(first, line.find_last_not_of(" \t\"") + 1 - first);
    }
    return fallback;
}

const char* UserLocale() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (value && *value) return value;
    }
    return "";
}

bool IsAnyInterfaceUp() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return false;
    bool up = false;
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next) {
        const int family = each->ifa_addr ? each->ifa_addr->sa_family : AF_UNSPEC;
        const bool running = (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
        up |= running && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(interfaces);
    return up;
}

}  // namespace

void DeviceFacts::SetLocale(std::string_view locale) {
    const auto pieces = Strings::Split(locale.substr(0, locale.find_first_of(".@")), '_');
    if (pieces.empty() || pieces[0].size() < 2 || pieces[0].size() > 3) return;  // "C", "POSIX"
    language = pieces[0];
    region = pieces.size() > 1 ? pieces[1] : "";
}

Device::Device(Kind kind) : m_kind(kind) {
    if (kind == Kind::Fixed) return;

    if (utsname names{}; uname(&names) == 0) {
        m_facts.name = names.nodename;
        m_facts.system = fmt::format("{} {}", names.sysname, names.release);
    }
    m_facts.system = SystemValue("/etc/os-release", "PRETTY_NAME", m_facts.system);
    m_facts.model = SystemValue("/sys/class/dmi/id/product_name", "", m_facts.model);
    m_facts.processor = SystemValue("/proc/cpuinfo", "model name", m_facts.processor);
    m_facts.processorCount = SDL_GetCPUCount();
    m_facts.memoryMegabytes = SDL_GetSystemRAM();
    m_facts.SetLocale(UserLocale());
    m_facts.networkReachable.reset();
}

bool Device::IsNetworkReachable() {
    const std::optional<bool> known = Facts().networkReachable;
    return known ? *known : IsAnyInterfaceUp();
}

void Device::ReadGraphics() {
    if (m_kind == Kind::Fixed) return;

    if (const GLubyte* name = glGetString(GL_RENDERER)) m_facts.graphicsName = reinterpret_cast<const char*>(name);
    if (const GLubyte* vendor = glGetString(GL_VENDOR)) m_facts.graphicsVendor = reinterpret_cast<const char*>(vendor);
    m_facts.shaderLevel = epoxy_glsl_version() / 10;
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
        GLint kilobytes = 0;
        glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
        m_facts.graphicsMemoryMegabytes = kilobytes / 1024;
    }
    if (float dots = 0; SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0 && dots > 0) m_facts.dotsPerInch = dots;
}
