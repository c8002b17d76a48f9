#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Service.h"

// For one piece of an address: every byte that could mean something else there becomes "%2F" or the like.
std::string PercentEncoded(std::string_view text);

// Hands addresses and e-mails to the player's other programs. The caller decides which addresses are fit for that.
class Opener : public Service<Opener> {
public:
    enum class Access { None, System };  // None: requests are only logged
    enum class Target {
        System,   // whichever program answers to the scheme
        WebView,  // a desktop has none, and takes the browser
        EmailComposer,
    };
    struct Request {
        Target target = Target::System;
        std::string address;  // of an e-mail, its recipient
        std::string subject = {};
        std::string body = {};
        bool bodyIsHtml = false;
    };
    using Handler = std::function<void(const Request&)>;

    explicit Opener(Access access);

    static void Open(const Request& request) { Instance().m_handler(request); }
    static const Handler& GetHandler() { return Instance().m_handler; }
    static void HandleWith(Handler handler) { Instance().m_handler = std::move(handler); }  // in the system's place

    // The request as one address. That of an e-mail can only carry plain text.
    static std::string AddressOf(const Request& request);

private:
    Handler m_handler;
};
