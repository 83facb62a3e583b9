#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

/// Hears whether a poll was answered, be it by a refusal for good. The answer has reached the stores by then.
using PollEnd = Completion<void(bool isAnswered)>;

/// Runs `then` whatever the answer holds, which has reached the stores by then. Fits a call of any answer type.
inline auto OnAnswer(Completion<> then) {
    return [then](const auto&) { then(); };
}

/// Logs the failure's message as the argument of `format`, and runs `then`.
RemoteFailureCallback<> LogPollFailure(std::string_view format, Completion<> then = {});

} // namespace Pellory
