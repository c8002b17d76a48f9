#include "engine/platform/Opener.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/core/Log.h"

namespace {

std::string PlainTextOfHtml(std::string_view html) {
    using Markup = std::pair<std::string_view, std::string_view>;
    static constexpr Markup kMarkup[] = {
        {"<br>", "\r\n"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&amp;", "&"}};
    std::string text;
    while (!html.empty()) {
        const auto* found = std::ranges::find_if(kMarkup, [&](const Markup& m) { return html.starts_with(m.first); });
        const Markup piece = found == std::end(kMarkup) ? Markup(html.substr(0, 1), html.substr(0, 1)) : *found;
        text += piece.second;
        html.remove_prefix(piece.first.size());
    }
    return text;
}

// SDL starts the desktop's opener without a shell, with the address as its one argument.
void OpenWithSystem(const Opener::Request& request) {
    if (SDL_OpenURL(Opener::AddressOf(request).c_str()) != 0)
        Log::Warning(fmt::format("cannot open {}: {}", request.address, SDL_GetError()));
}

void LogUnopened(const Opener::Request& request) {
    Log::Info(fmt::format("not opened, since nobody is at the screen: {}", request.address));
}

}  // namespace

std::string PercentEncoded(std::string_view text) {
    constexpr std::string_view kUnreserved = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~@";
    std::string encoded;
    for (const char c : text) {
        if (kUnreserved.find(c) != std::string_view::npos) {
            encoded += c;
        } else {
            encoded += fmt::format("%{:02X}", static_cast<unsigned char>(c));
        }
    }
    return encoded;
}

Opener::Opener(Access access) : m_handler(access == Access::System ? OpenWithSystem : LogUnopened) {}

std::string Opener::AddressOf(const Request& request) {
    if (request.target != Target::EmailComposer) return request.address;
    return fmt::format("mailto:{}?subject={}&body={}", PercentEncoded(request.address), PercentEncoded(request.subject),
                       PercentEncoded(request.bodyIsHtml ? PlainTextOfHtml(request.body) : request.body));
}
