#pragma once

#include <string>
#include <string_view>

// Lets widgets that know nothing of the player show texts that speak of them.
class ZRIStringTokenReplacer {
public:
    virtual std::string ReplaceTokens(std::string_view text) const = 0;

protected:
    ~ZRIStringTokenReplacer() = default;
};
