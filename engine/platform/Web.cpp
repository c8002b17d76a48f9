#include "engine/platform/Web.h"

#include "engine/platform/HttpClient.h"

void WebCall::Finish(WebResponse response) {
    m_done = true;
    m_response = std::move(response);
    if (const Handler onDone = std::exchange(m_onDone, {})) onDone(m_response);
}

struct Web::OpenCall {
    std::shared_ptr<WebCall> call;
    std::unique_ptr<HttpTransfer> transfer;
    float age = 0;  // seconds
};

Web::Web(Access access) {
    if (access == Access::None)
        m_responder = [](const WebRequest&) { return WebResponse{.error = "No network", .neverLeft = true}; };
}

Web::~Web() = default;

std::shared_ptr<WebCall> Web::Send(WebRequest request, WebCall::Handler onDone) {
    auto call = std::make_shared<WebCall>(std::move(request), std::move(onDone));
    Instance().m_open.push_back({call});
    return call;
}

void Web::Update(float unscaledSeconds) {
    if (m_open.empty()) return;
    if (m_client) m_client->Advance();

    // Handlers may send.
    for (OpenCall& open : std::exchange(m_open, {})) {
        open.age += unscaledSeconds;
        if (std::optional<WebResponse> response = Poll(open)) {
            open.call->Finish(std::move(*response));
        } else {
            m_open.push_back(std::move(open));
        }
    }
}

std::optional<WebResponse> Web::Poll(OpenCall& open) {
    const WebRequest& request = open.call->Request();
    if (!open.transfer && !m_responder) {
        if (!m_client) m_client = std::make_unique<HttpClient>();
        open.transfer = std::make_unique<HttpTransfer>(*m_client, request);
    }
    if (open.transfer) return open.transfer->TakeResponse();

    std::optional<WebResponse> response = m_responder(request);
    if (!response && request.timeoutSeconds > 0 && open.age >= request.timeoutSeconds)
        return WebResponse{.error = HttpTransfer::kTimedOut};
    return response;
}
