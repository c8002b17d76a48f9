#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/AsyncOperation.h"
#include "engine/core/Service.h"
#include "engine/platform/WebRequest.h"

class HttpClient;

// A request on its way. A routine can wait for it.
class WebCall final : public AsyncOperation {
public:
    using Handler = std::function<void(const WebResponse&)>;

    WebCall(WebRequest request, Handler onDone) : m_request(std::move(request)), m_onDone(std::move(onDone)) {}

    bool IsDone() const override { return m_done; }
    const WebRequest& Request() const { return m_request; }
    const WebResponse& Response() const { return m_response; }  // once it is done

private:
    friend class Web;
    void Finish(WebResponse response);

    WebRequest m_request;
    WebResponse m_response;
    Handler m_onDone;
    bool m_done = false;
};

// Web requests. They end on the main thread in a later frame, whatever the time scale, never inside Send.
class Web : public Service<Web> {
public:
    // Stands in for every server. Asked in each frame for each open call until it answers or the call's time is up.
    using Responder = std::function<std::optional<WebResponse>(const WebRequest&)>;

    enum class Access { None, Network };  // None: calls fail as they do without a network

    explicit Web(Access access);
    ~Web();  // open calls are dropped unanswered

    // The call goes on when the result is dropped, so a handler holds a Ref to what it touches.
    static std::shared_ptr<WebCall> Send(WebRequest request, WebCall::Handler onDone = {});

    static void AnswerWith(Responder responder) { Instance().m_responder = std::move(responder); }
    static void UseNetwork() { AnswerWith({}); }

    void Update(float unscaledSeconds);

private:
    struct OpenCall;
    std::optional<WebResponse> Poll(OpenCall& open);

    Responder m_responder;
    std::unique_ptr<HttpClient> m_client;  // made at the first need
    std::vector<OpenCall> m_open;
};
