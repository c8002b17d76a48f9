#pragma once

#include <cstddef>
#include <string>
#include <utility>
#include <vector>

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

struct WebRequest {
    std::string method = "GET";
    std::string url;  // http or https
    WebHeaders headers;
    std::string body;
    float timeoutSeconds = 30;  // 0: none
    bool followsRedirects = true;
    size_t largestBody = 64 << 20;  // bytes of the answer; a longer one is broken off, and counts as none
    // Sharing a connection with earlier requests saves time. But when it breaks the request is sent again by itself,
    // and may have arrived already.
    bool mayShareConnection = true;
};

struct WebResponse {
    int status = 0;  // 0 when no answer came
    std::string body;
    WebHeaders headers;
    std::string error;       // why no answer came; empty when one did, whatever its status
    bool neverLeft = false;  // no answer came, and the server surely knows nothing of the request

    bool Succeeded() const { return error.empty() && status >= 200 && status < 300; }
};
