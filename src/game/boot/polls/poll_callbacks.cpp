#include "game/boot/polls/poll_callbacks.h"

#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "net/remote_client_utility.h"

namespace Pellory {

RemoteFailureCallback<> CreatePollFailureCallback(std::string_view format, Completion<> then) {
    return [format = std::string(format), then](const Value& data, const std::string& message) {
        Logging::LogError(format, RemoteClientUtility::GetErrorMessage(data, message));
        // If the server refuses the access token, the session may have ended. `CatchUpAfterRefusal` checks this and
        // then tells the player.
        if (RemoteClientUtility::IsUnauthorized(data))
            PelloryApplication::CatchUpAfterRefusal(data);
        then();
    };
}

} // namespace Pellory
