#pragma once

#include "net/remote_callbacks.h"
#include "runtime/console.h"
#include "runtime/fields.h"

namespace Nuvo {

/// Base of the API classes, which hold one function for each server path:
///
///     void CityAPI::PollLand(int64_t id, RemoteSuccessCallback<Ref<Land>> success, RemoteFailureCallback<> failure) {
///         Call("game/city/poll_land/", {{"land_id", id}}, success, failure, {.retry = true});
///     }
class BaseAPI {
public:
    /// An absent answer gives the default of `T`.
    template <class T>
    static T Convert(const Value& data) {
        try {
            return data.IsNull() ? T() : FromValue<T>(data);
        } catch (const std::exception& error) {
            throw UnreadableAnswerError(error.what());
        }
    }

    /// An answer that is no `T` goes to the call's failure callback instead.
    template <class T>
    static RemoteSuccessCallback<> Wrap(RemoteSuccessCallback<T> callback) {
        if (!callback)
            return nullptr;
        return [callback](const Value& data) { callback(Convert<T>(data)); };
    }

    /// An error answer that is no `T` counts as absent, so that the failure is still heard.
    template <class T>
    static RemoteFailureCallback<> Wrap(RemoteFailureCallback<T> callback) {
        if (!callback)
            return nullptr;
        return [callback](const Value& data, const std::string& message) {
            T packet{};
            RunLogged(nullptr, [&] { packet = Convert<T>(data); });
            callback(packet, message);
        };
    }

protected:
    /// The options of a call that may travel over the open WebSocket.
    static RemoteCallOptions OverSocket(bool retry) { return {.retry = retry, .useExistingConnection = true}; }
    /// Those of a call by which the player pays, speaks, or does anything else that a second serving would do again.
    static RemoteCallOptions Once(bool retry) { return {.retry = retry, .once = true}; }

    /// `PerformRemoteCall` of the application's client.
    static void Call(const std::string& path, const RemoteParameters& data = {}, RemoteSuccessCallback<> success = {},
                     RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});

    /// The same, with the answer converted.
    template <class T>
    static void Call(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<T> success,
                     RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {}) {
        Call(path, data, Wrap(std::move(success)), std::move(failure), options);
    }
};

/// An answer whose payload is its one member, "response".
template <class T>
struct ResponsePacket : Object {
    static void Describe(Fields<ResponsePacket>& fields) { fields.Add("response", &ResponsePacket::response); }

    T response{};
};

} // namespace Nuvo
