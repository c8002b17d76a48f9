#pragma once

#include <memory>
#include <string_view>
#include <vector>

class SimulatedService;

// The one place where the stand-ins for outside services are made. A port, or a test, that keeps an implementation of
// its own alive by then keeps that one.
class SimulatedServices {
public:
    static void Make();  // a second call changes nothing
    static SimulatedService* Find(std::string_view name);
    static const std::vector<std::unique_ptr<SimulatedService>>& All();
    static void Dismiss(std::string_view name);  // for a test that puts its own in its place
};
