#include "game/boot/polls/poll_callbacks.h"

#include "foundation/logging/logging.h"
#include "net/remote_client_utility.h"

namespace Pellory {

RemoteFailureCallback<> LogPollFailure(std::string_view format, Completion<> then) {
    return [format = std::string(format), then](const Value& data, const std::string& message) {
        Logging::LogError(format, RemoteClientUtility::GetErrorMessage(data, message));
        then();
    };
}

} // namespace Pellory
