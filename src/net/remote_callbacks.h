#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// A callback that receives the answer to a successful call. As a `Value`, the answer is a dictionary, or null if it
/// was empty. `BaseAPI::Wrap` converts it to any other `T`.
template <class T = Value>
using RemoteSuccessCallback = Completion<void(const T& data)>;

/// A callback that receives the server's error answer, if there was one, and the reason why the call failed.
template <class T = Value>
using RemoteFailureCallback = Completion<void(const T& data, const std::string& message)>;

/// A call's parameters, as in `{{"item_id", id}, {"new_name", name}}`, or none: `{}`.
struct RemoteParameters : std::optional<DictionaryRef> {
    RemoteParameters() = default;
    RemoteParameters(std::nullopt_t) {}
    RemoteParameters(const DictionaryRef& members) : optional(members) {}
    RemoteParameters(std::initializer_list<DictionaryRef::value_type> members) : optional(DictionaryRef(members)) {}
};

struct RemoteCallOptions {
    /// Whether the call is repeated if no answer arrives, usually up to three times.
    bool retry = false;
    /// Whether the call may use the open WebSocket instead of HTTP. This also requires
    /// `RemoteClientOptions::allowUseExistingConnection`.
    bool useExistingConnection = false;
    /// The timeout in seconds. If it is less than 1, the client's timeout applies.
    int overwriteTimeout = 0;
    /// Whether the members for which there are response hooks are removed from the answer before the success callback
    /// receives it. Over HTTP, this option has no effect. This must stay so, because the login sets the option although
    /// it needs all members.
    bool removeProcessedKeys = false;
    /// How many seconds to wait for the first byte of an HTTP answer. Values below
    /// `HttpRequestTracker::defaultTimeUntilDownloadStart` have no effect.
    double overwriteAbortDelay = 0;
    /// Whether the call must not take effect twice, for example because the player pays or writes a message with it.
    /// The client then always uses HTTP. It repeats the call only if the server recognises repeated calls, or if the
    /// server can't have received the earlier attempt.
    bool mustTakeEffectOnce = false;
};

/// Thrown by a success callback that can't read its answer. The client then runs the failure callback of the call.
struct UnreadableAnswerError : DataError {
    using DataError::DataError;
};

} // namespace Nuvo
