#pragma once

#include "net/remote_client_utility.h"

namespace Pellory {

/// What the caller of a server call heard. `T` is the type of the call's answer.
template <class T = Value>
struct Outcome : Object {
    RemoteSuccessCallback<T> Success() {
        return {this, [this](const T& data) {
                    ++successes;
                    answer = data;
                }};
    }

    RemoteFailureCallback<> Failure() {
        return {this, [this](const Value& data, const std::string& message) {
                    failures.push_back(RemoteClientUtility::GetErrorMessage(data, message));
                }};
    }

    int successes = 0;
    /// The last one.
    T answer{};
    /// The server's "exception", or else the client's message.
    std::vector<std::string> failures;
};

} // namespace Pellory
