#include "game/boot/polls/poll_callbacks.h"

#include "foundation/logging/logging.h"
#include "net/remote_client_utility.h"
#include "net/request_control_flow_manager.h"

namespace Pellory {

RemoteFailureCallback<> LogPollFailure(std::string_view format, Completion<> then) {
    return [format = std::string(format), then](const Value& data, const std::string& message) {
        if (message != RequestControlFlowManager::SAME_REQUEST_ERROR)
            Logging::LogError(format, RemoteClientUtility::GetErrorMessage(data, message));
        then();
    };
}

} // namespace Pellory
