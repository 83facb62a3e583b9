#pragma once

#include "net/remote_callbacks.h"

namespace Nuvo {

/// Default callbacks for remote calls, and functions that examine their errors.
class RemoteClientUtility {
public:
    /// The key of the HTTP status, which the client adds to an error answer that came over HTTP.
    static constexpr const char* STATUS_KEY = "status_code";

    /// Returns a callback that only runs `additionalCallback`, if there is one.
    template <class T = Value>
    static RemoteSuccessCallback<T> GetDefaultSuccessCallback(RemoteSuccessCallback<T> additionalCallback = {}) {
        return [additionalCallback](const T& data) { additionalCallback(data); };
    }

    /// Returns a callback that only runs `additionalCallback`, if there is one. To log the failure, pass `LogFailure`
    /// as `additionalCallback`.
    template <class T = Value>
    static RemoteFailureCallback<T> GetDefaultFailureCallback(RemoteFailureCallback<T> additionalCallback = {}) {
        return [additionalCallback](const T& data, const std::string& message) { additionalCallback(data, message); };
    }

    /// Whether the server itself has refused the call. If not, the failure has another cause, such as a gateway that
    /// couldn't reach the server.
    static bool IsRefusal(const Value& data) {
        return data.IsDictionary() && data.AsDictionary().Contains("exception");
    }

    /// Whether the server has refused the access token, or a login that was part of the call.
    static bool IsUnauthorized(const Value& data) { return data.Get(STATUS_KEY) == Value(401); }

    /// Whether the server would refuse the same call again. This only depends on the HTTP status.
    static bool IsRefusedForGood(const Value& data);

    /// Returns the "exception" of the error answer, or `message` if there is none.
    static std::string GetErrorMessage(const Value& data, const std::string& message);

    /// Logs an error with the text of `GetErrorMessage`, and returns that text.
    static std::string LogFailure(const Value& data, const std::string& message);
};

} // namespace Nuvo
