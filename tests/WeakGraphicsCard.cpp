// The library of a graphics card without OpenGL 3.3, which offers it only where the card is left out.
#include <dlfcn.h>

#include <cstdlib>
#include <string_view>

extern "C" void* glXGetProcAddressARB(const char* name) {
    if (name == std::string_view("glXCreateContextAttribsARB") && !std::getenv("LIBGL_ALWAYS_SOFTWARE")) return nullptr;
    static const auto real = reinterpret_cast<void* (*)(const char*)>(dlsym(RTLD_NEXT, "glXGetProcAddressARB"));
    return real(name);
}
