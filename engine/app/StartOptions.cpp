#include "engine/app/StartOptions.h"

#include <fmt/format.h>
#include <map>
#include <set>

#include "engine/core/PerRun.h"

namespace start_options {

struct Given {
    std::set<std::string, std::less<>> names;
};

std::map<std::string, std::string, std::less<>>& Declared() {
    static std::map<std::string, std::string, std::less<>> s_helpByName;
    return s_helpByName;
}

}  // namespace start_options

void StartOptions::Declare(std::string name, std::string help) { start_options::Declared()[name] = std::move(help); }

bool StartOptions::IsDeclared(std::string_view name) { return start_options::Declared().contains(name); }

std::string StartOptions::Help() {
    std::string lines;
    for (const auto& [name, help] : start_options::Declared()) lines += fmt::format("  --{:<19}{}\n", name, help);
    return lines;
}

void StartOptions::Set(std::string name) { PerRun<start_options::Given>().names.insert(std::move(name)); }

bool StartOptions::IsSet(std::string_view name) { return PerRun<start_options::Given>().names.contains(name); }
