#include "engine/app/StartOptions.h"

#include <fmt/format.h>
#include <map>

#include "engine/core/PerRun.h"

namespace start_options {

template <class T>
using ByName = std::map<std::string, T, std::less<>>;

struct Option {
    std::string help;
    std::string valueKind;
};

struct Given {
    ByName<std::string> values;
};

ByName<Option>& Declared() {
    static ByName<Option> s_optionByName;
    return s_optionByName;
}

}  // namespace start_options

void StartOptions::Declare(std::string name, std::string help, std::string valueKind) {
    start_options::Declared()[name] = {std::move(help), std::move(valueKind)};
}

bool StartOptions::IsDeclared(std::string_view name) { return start_options::Declared().contains(name); }

bool StartOptions::NeedsValue(std::string_view name) {
    const auto found = start_options::Declared().find(name);
    return found != start_options::Declared().end() && !found->second.valueKind.empty();
}

std::string StartOptions::Help() {
    std::string lines;
    for (const auto& [name, option] : start_options::Declared())
        lines +=
            fmt::format("  --{:<19}{}\n", name + (option.valueKind.empty() ? "" : " ") + option.valueKind, option.help);
    return lines;
}

void StartOptions::Set(std::string name, std::string value) {
    PerRun<start_options::Given>().values[std::move(name)] = std::move(value);
}

bool StartOptions::IsSet(std::string_view name) { return PerRun<start_options::Given>().values.contains(name); }

std::string StartOptions::Value(std::string_view name) {
    const auto& values = PerRun<start_options::Given>().values;
    const auto found = values.find(name);
    return found == values.end() ? "" : found->second;
}
