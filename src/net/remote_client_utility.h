#pragma once

#include "net/remote_callbacks.h"

namespace Nuvo {

/// Ready-made callbacks for calls whose outcome matters little.
class RemoteClientUtility {
public:
    /// In an error answer that came over HTTP: the client adds its status, also where there was no dictionary.
    static constexpr const char* STATUS_KEY = "status_code";

    /// Does nothing but run `additionalCallback`, if there is one.
    template <class T = Value>
    static RemoteSuccessCallback<T> GetDefaultSuccessCallback(RemoteSuccessCallback<T> additionalCallback = {}) {
        return [additionalCallback](const T& data) { additionalCallback(data); };
    }

    /// Likewise, and silent: pass `LogFailure` to have the failure logged.
    template <class T = Value>
    static RemoteFailureCallback<T> GetDefaultFailureCallback(RemoteFailureCallback<T> additionalCallback = {}) {
        return [additionalCallback](const T& data, const std::string& message) { additionalCallback(data, message); };
    }

    /// Whether a failure was the server's own refusal, rather than the transport's.
    static bool IsRefusal(const Value& data) {
        return data.IsDictionary() && data.AsDictionary().Contains("exception");
    }

    /// Whether it refused the session, or a login that the call carried.
    static bool IsUnauthorized(const Value& data) { return data.Get(STATUS_KEY) == Value(401); }

    /// Whether the same call would be refused again, whatever the answer says besides.
    static bool IsRefusedForGood(const Value& data);

    /// The error answer's "exception", or else `message`.
    static std::string GetErrorMessage(const Value& data, const std::string& message);

    /// Logs that text as an error, and returns it.
    static std::string LogFailure(const Value& data, const std::string& message);
};

} // namespace Nuvo
