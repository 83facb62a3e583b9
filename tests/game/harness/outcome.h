#pragma once

#include "net/remote_client_utility.h"

namespace Pellory {

/// Records how calls to the server end. `T` is the type of the answer that the caller receives.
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
    /// The answer to the latest successful call.
    T answer{};
    /// A message for each failed call: the server's "exception", or else the client's own message.
    std::vector<std::string> failures;
};

} // namespace Pellory
