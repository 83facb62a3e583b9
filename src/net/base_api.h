#pragma once

#include "net/remote_callbacks.h"
#include "runtime/console.h"
#include "runtime/fields.h"

namespace Nuvo {

/// Base of the API classes, whose functions make the calls to the server:
///
///     void CityAPI::PollLand(int64_t id, RemoteSuccessCallback<Ref<Land>> success, RemoteFailureCallback<> failure) {
///         Call("game/city/poll_land/", {{"land_id", id}}, success, failure, {.retry = true});
///     }
class BaseAPI {
public:
    /// Converts an answer to `T`. Null becomes the default value of `T`. Throws `UnreadableAnswerError` if the answer
    /// can't be converted.
    template <class T>
    static T Convert(const Value& data) {
        try {
            LenientReadContext context;
            return data.IsNull() ? T() : FromValue<T>(data, context);
        } catch (const std::exception& error) {
            throw UnreadableAnswerError(error.what());
        }
    }

    /// Returns a success callback that converts the answer to `T` and passes it to `callback`. Rows that can't be
    /// converted are left out. If the conversion still fails, the call's failure callback runs instead.
    template <class T>
    static RemoteSuccessCallback<> Wrap(RemoteSuccessCallback<T> callback) {
        if (!callback)
            return nullptr;
        return [callback](const Value& data) { callback(Convert<T>(data)); };
    }

    /// Returns a failure callback that converts the server's error answer to `T` and passes it to `callback`. If the
    /// conversion fails, `callback` receives a default `T`.
    template <class T>
    static RemoteFailureCallback<> Wrap(RemoteFailureCallback<T> callback) {
        if (!callback)
            return nullptr;
        return [callback](const Value& data, const std::string& message) {
            T packet{};
            RunAndLogErrors(/*context=*/nullptr, [&] { packet = Convert<T>(data); });
            callback(packet, message);
        };
    }

protected:
    /// The options of a call that may use the open WebSocket instead of HTTP.
    static RemoteCallOptions OverSocket(bool retry) { return {.retry = retry, .useExistingConnection = true}; }

    /// Calls `PerformRemoteCall` on the application's remote client.
    static void Call(const std::string& path, const RemoteParameters& data = {}, RemoteSuccessCallback<> success = {},
                     RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});

    /// Calls `PerformRemoteCall` on the application's remote client, and converts the answer to `T`.
    template <class T>
    static void Call(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<T> success,
                     RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {}) {
        Call(path, data, Wrap(std::move(success)), std::move(failure), options);
    }
};

/// An answer of which only the member "response" is read.
template <class T>
struct ResponsePacket : Object {
    static void Describe(Fields<ResponsePacket>& fields) { fields.Add("response", &ResponsePacket::response); }

    T response{};
};

} // namespace Nuvo
