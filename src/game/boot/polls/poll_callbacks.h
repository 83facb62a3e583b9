#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

/// A callback that runs when a poll has ended. `isAnswered` is true if the server has answered the poll or refused it
/// for good, and false if the poll should be repeated. The stores receive the answer before this callback runs.
using PollEnd = Completion<void(bool isAnswered)>;

/// Returns a success callback that ignores the answer and runs `then`. It fits calls with any type of answer. The
/// stores have received the answer by then.
inline auto OnAnswer(Completion<> then) {
    return [then](const auto&) { then(); };
}

/// Returns a failure callback that logs the error message and then runs `then`. In `format`, {0} is the message.
RemoteFailureCallback<> CreatePollFailureCallback(std::string_view format, Completion<> then = {});

} // namespace Pellory
