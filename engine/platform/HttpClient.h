#pragma once

#include <optional>

#include "engine/platform/WebRequest.h"

struct curl_slist;

// The connections behind Web. Nothing here waits or has a thread of its own.
class HttpClient {
public:
    HttpClient();
    ~HttpClient();  // after its transfers
    HttpClient(const HttpClient&) = delete;
    HttpClient& operator=(const HttpClient&) = delete;

    void Advance();

private:
    friend class HttpTransfer;
    void* m_multi;
};

// One request and its answer. Destroying it breaks it off.
class HttpTransfer {
public:
    static constexpr const char* kTimedOut = "Request timeout";

    HttpTransfer(HttpClient& client, const WebRequest& request);
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    std::optional<WebResponse> TakeResponse();  // none until it has ended

private:
    friend class HttpClient;
    static size_t OnBody(char* bytes, size_t, size_t count, void* transfer);
    void Configure(const WebRequest& request);
    void Fail(std::string error);
    void End(int result);

    HttpClient& m_client;
    void* m_easy;
    size_t m_largestBody;
    curl_slist* m_headers = nullptr;
    WebResponse m_response;
    bool m_ended = false;
};
