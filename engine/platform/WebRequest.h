#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

struct WebRequest {
    std::string method = "GET";
    std::string url;  // http or https
    WebHeaders headers;
    std::string body;
    float timeoutSeconds = 30;  // 0: none
};

struct WebResponse {
    int status = 0;  // 0 when no answer came
    std::string body;
    WebHeaders headers;
    std::string error;  // why no answer came; empty when one did, whatever its status

    bool Succeeded() const { return error.empty() && status >= 200 && status < 300; }
};
