#include "engine/platform/HttpClient.h"

#include <curl/curl.h>

#include <algorithm>

#include "engine/math/Math.h"

namespace {

constexpr long kMostRedirects = 8;

// A line break would let a value from outside add headers of its own.
bool HasLineBreak(const WebRequest& request) {
    const auto breaks = [](const std::string& text) { return text.find_first_of("\r\n") != std::string::npos; };
    return breaks(request.method) || std::ranges::any_of(request.headers, [&](const auto& header) {
               return breaks(header.first) || breaks(header.second);
           });
}

}  // namespace

HttpClient::HttpClient() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    m_multi = curl_multi_init();
}

HttpClient::~HttpClient() {
    curl_multi_cleanup(m_multi);
    curl_global_cleanup();
}

void HttpClient::Advance() {
    int count = 0;
    curl_multi_perform(m_multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(m_multi, &count)) {
        if (message->msg != CURLMSG_DONE) continue;
        void* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        static_cast<HttpTransfer*>(transfer)->End(message->data.result);
    }
}

HttpTransfer::HttpTransfer(HttpClient& client, const WebRequest& request)
    : m_client(client), m_easy(curl_easy_init()), m_largestBody(request.largestBody) {
    if (HasLineBreak(request)) {
        Fail("A header holds a line break");
        return;
    }
    Configure(request);
    const CURLMcode result = curl_multi_add_handle(client.m_multi, m_easy);
    if (result != CURLM_OK) Fail(curl_multi_strerror(result));
}

HttpTransfer::~HttpTransfer() {
    curl_multi_remove_handle(m_client.m_multi, m_easy);
    curl_easy_cleanup(m_easy);
    curl_slist_free_all(m_headers);
}

void HttpTransfer::Configure(const WebRequest& request) {
    curl_easy_setopt(m_easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(m_easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(m_easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(m_easy, CURLOPT_FOLLOWLOCATION, request.followsRedirects ? 1L : 0L);
    curl_easy_setopt(m_easy, CURLOPT_MAXREDIRS, kMostRedirects);
    curl_easy_setopt(m_easy, CURLOPT_FRESH_CONNECT, request.mayShareConnection ? 0L : 1L);
    curl_easy_setopt(m_easy, CURLOPT_FORBID_REUSE, request.mayShareConnection ? 0L : 1L);
    curl_easy_setopt(m_easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(m_easy, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(m_easy, CURLOPT_TIMEOUT_MS, static_cast<long>(Math::CeilToInt(request.timeoutSeconds * 1000)));
    curl_easy_setopt(m_easy, CURLOPT_WRITEFUNCTION, &OnBody);
    curl_easy_setopt(m_easy, CURLOPT_WRITEDATA, this);

    const bool post = request.method == "POST";
    if (post || !request.body.empty()) {
        curl_easy_setopt(m_easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        curl_easy_setopt(m_easy, CURLOPT_COPYPOSTFIELDS, request.body.data());
    }
    if (!post) curl_easy_setopt(m_easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    if (request.method == "HEAD") curl_easy_setopt(m_easy, CURLOPT_NOBODY, 1L);

    for (const auto& [name, value] : request.headers)
        m_headers = curl_slist_append(m_headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    curl_easy_setopt(m_easy, CURLOPT_HTTPHEADER, m_headers);
}

size_t HttpTransfer::OnBody(char* bytes, size_t, size_t count, void* transfer) {
    auto& self = *static_cast<HttpTransfer*>(transfer);
    if (self.m_response.body.size() + count > self.m_largestBody) return 0;
    self.m_response.body.append(bytes, count);
    return count;
}

void HttpTransfer::Fail(std::string error) {
    long bytesSent = 0;
    curl_easy_getinfo(m_easy, CURLINFO_REQUEST_SIZE, &bytesSent);
    m_response = {.error = std::move(error), .neverLeft = bytesSent == 0};
    m_ended = true;
}

void HttpTransfer::End(int result) {
    if (result == CURLE_OPERATION_TIMEDOUT) return Fail(kTimedOut);
    if (result == CURLE_WRITE_ERROR) return Fail("The answer is too long");
    if (result != CURLE_OK) return Fail(curl_easy_strerror(static_cast<CURLcode>(result)));

    long status = 0;
    curl_easy_getinfo(m_easy, CURLINFO_RESPONSE_CODE, &status);
    m_response.status = static_cast<int>(status);
    constexpr int kLastRequest = -1;  // of a chain of redirects
    for (curl_header* header = nullptr; (header = curl_easy_nextheader(m_easy, CURLH_HEADER, kLastRequest, header));)
        m_response.headers.emplace_back(header->name, header->value);
    m_ended = true;
}

std::optional<WebResponse> HttpTransfer::TakeResponse() {
    if (!m_ended) return std::nullopt;
    return std::move(m_response);
}
