#include "platform/device/push_service.h"

#include "platform/device/persistent_identifier.h"

namespace Engine {

void PushService::RequestPermission(const std::string& permission, const Completion<void(bool)>& onAnswer) {
    if (playerGrantsPermission)
        grantedPermissions.Add(permission);
    onAnswer(playerGrantsPermission);
}

std::future<std::string> PushService::RequestToken() const {
    std::promise<std::string> token;
    // This is a stand-in for a push service, so it makes up the token.
    if (isReachable)
        token.set_value(PersistentIdentifier("push_token", /*digitCount=*/32));
    else
        token.set_exception(std::make_exception_ptr(InvalidOperationError("The push service cannot be reached")));
    return token.get_future();
}

} // namespace Engine
