#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Hears a call's answer. The client's own answers are a dictionary, or null when there was none;
/// `BaseAPI::Wrap` converts them to a packet.
template <class T = Value>
using RemoteSuccessCallback = Completion<void(const T& data)>;

/// Hears why a call failed, with the server's error answer when there was one.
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
    /// Try again, up to three times, when the transport fails.
    bool retry = false;
    /// The call may travel over the open WebSocket, if the client allows that.
    bool useExistingConnection = false;
    /// Seconds; 1 or more replaces the client's time-out.
    int overwriteTimeout = 0;
    /// Over the WebSocket, the callback sees only the members that no hook took. An HTTP answer
    /// always arrives whole, and the login relies on that.
    bool removeProcessedKeys = false;
    /// Seconds to wait for the first byte of an HTTP answer, when more than the default.
    double overwriteAbortDelay = 0;
    /// The player pays by it or says something to others, so whoever serves it twice does harm. A server that knows a
    /// repeated call is sent it until there is an answer, however long that takes. To any other it is only repeated
    /// while nothing of it has left, whatever `retry` says. It never travels over the WebSocket.
    bool once = false;
};

/// Thrown by a success callback that cannot read its answer. The client then fails the call.
struct UnreadableAnswerError : DataError {
    using DataError::DataError;
};

} // namespace Nuvo
