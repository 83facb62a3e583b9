#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Receives the answer to a successful call. The remote client itself passes a dictionary, or null if the answer was
/// empty. `BaseAPI::Wrap` converts that to another type.
template <class T = Value>
using RemoteSuccessCallback = Completion<void(const T& data)>;

/// Receives the reason why a call failed, and the server's error answer if there was one.
template <class T = Value>
using RemoteFailureCallback = Completion<void(const T& data, const std::string& message)>;

/// A call's parameters, as in `{{"item_id", id}, {"new_name", name}}`, or none: `{}`.
struct RemoteParameters : std::optional<ValueDictionary> {
    RemoteParameters() = default;
    RemoteParameters(std::nullopt_t) {}
    RemoteParameters(const ValueDictionary& members) : optional(members) {}
    RemoteParameters(std::initializer_list<ValueDictionary::value_type> members) : optional(ValueDictionary(members)) {}
};

struct RemoteCallOptions {
    /// Whether the call is repeated, up to three times, if the connection fails.
    bool retry = false;
    /// Whether the call may use the open WebSocket instead of HTTP. The client must allow this too.
    bool useExistingConnection = false;
    /// The timeout in seconds. If it is less than 1, the client's timeout applies.
    int overwriteTimeout = 0;
    /// Whether the members that response hooks receive are removed from the answer before the success callback receives
    /// it. This only works over the WebSocket. Over HTTP, the callback always receives the whole answer, and the login
    /// relies on that.
    bool removeProcessedKeys = false;
    /// How many seconds to wait for the first byte of an HTTP answer. Values below
    /// `HttpRequestTracker::defaultTimeUntilDownloadStart` have no effect.
    double overwriteAbortDelay = 0;
    /// Whether the call must not take effect twice, for example because the player pays or writes a message with it. If
    /// the server supports idempotency keys, the client repeats the call until it is answered. Otherwise, the client
    /// repeats it only if `retry` is set and nothing of the call has been sent. Such a call never uses the WebSocket.
    bool once = false;
};

/// Thrown by a success callback that cannot read its answer. The client then fails the call.
struct UnreadableAnswerError : DataError {
    using DataError::DataError;
};

} // namespace Nuvo
