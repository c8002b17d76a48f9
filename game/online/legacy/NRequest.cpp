/*
 * Sends a request as a copy to its instance and later passes the response to the callbacks. The
 * time-out is settled on first use and then kept.
 */
#include "game/online/legacy/NRequest.h"

#include <fmt/format.h>

#include "game/online/legacy/N.h"

NRequest::NRequest(std::string_view requestType, NInstance* instance) : NObject(fmt::format(".{}", requestType)) {
    if (instance) gsInstance = instance->weak_from_this();
}

NRequest NRequest::DeepCopy() const {
    // Fields outside the data are copied by hand, so a new one has to be added here. gsInstance is
    // left out, and the copy falls back to N::RequestTimeout if it has no time-out yet.
    NRequest copy(static_cast<const NData&>(*this));
    copy._response = _response;
    copy._callback = _callback;
    copy._errorCallback = _errorCallback;
    copy._completer = _completer;
    copy.Durable = Durable;
    copy.WaitForResponseTicks = WaitForResponseTicks;
    copy.RequestExpiresAt = RequestExpiresAt;
    copy.DurableAttempts = DurableAttempts;
    copy.MaxResponseTimeInMillis = MaxResponseTimeInMillis;
    return copy;
}

void NRequest::SetCallbacks(Callback successCallback, Callback errorCallback) {
    _callback = std::move(successCallback);
    _errorCallback = std::move(errorCallback);
}

void NRequest::Send(Callback successCallback, Callback errorCallback) {
    SetCallbacks(std::move(successCallback), std::move(errorCallback));
    const std::shared_ptr<NInstance> instance = gsInstance.lock();
    (instance ? *instance : N::Instance()).Send(DeepCopy());
}

int NRequest::GetResponseTimeout() {
    if (MaxResponseTimeInMillis == 0) {
        const std::shared_ptr<NInstance> instance = gsInstance.lock();
        MaxResponseTimeInMillis = instance ? instance->RequestTimeout() : N::RequestTimeout;
    }
    return MaxResponseTimeInMillis;
}

void NRequest::Complete(NInstance& instance, const NObject& response) {
    _response = std::make_shared<NObject>(response);
    // The completer runs at once, inside the caller; the callbacks wait for the main thread.
    if (_completer) _completer(response);
    const Callback& callback = _errorCallback && response.HasErrors() ? _errorCallback : _callback;
    // Captures the callback and the shared response, so the request itself may be gone by then.
    if (callback) instance.NPlatform->ExecuteOnMainThread([callback, answer = _response] { callback(*answer); });
}
